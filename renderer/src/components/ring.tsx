import type { ReactNode } from "react";

interface RingProps {
  /** From 0 to 1. */
  part: number;
  /** Pixels across. */
  size?: number;
  /** Stands in the middle and says the same in words. */
  children?: ReactNode;
}

/** A dial that fills clockwise from the top. */
export const Ring = ({ part, size = 148, children }: RingProps) => (
  <div className="relative grid place-items-center" style={{ width: size, height: size }}>
    <svg viewBox="0 0 100 100" aria-hidden="true" className="absolute inset-0 -rotate-90">
      <circle cx="50" cy="50" r="46" fill="none" stroke="var(--track)" strokeWidth="7" />
      <circle
        cx="50"
        cy="50"
        r="46"
        fill="none"
        stroke="var(--primary)"
        strokeWidth="7"
        strokeLinecap="round"
        pathLength="100"
        strokeDasharray={`${100 * part} 100`}
        className={part === 0 ? "invisible" : undefined}
      />
    </svg>
    <div className="relative text-center">{children}</div>
  </div>
);
