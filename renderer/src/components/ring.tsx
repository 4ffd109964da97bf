import clsx from "clsx";
import type { ReactNode } from "react";

interface RingProps {
  /** From 0 to 1. */
  part: number;
  /** The diameter in pixels. */
  size?: number;
  /** The ring's colour, as a text colour class. */
  tone?: string;
  /** Animates from 0 when the ring appears. */
  grows?: boolean;
  /** The content in the middle, which states the value as text. */
  children?: ReactNode;
}

/** A circular progress indicator that fills clockwise from the top. */
export const Ring = ({ part, size = 148, tone = "text-primary", grows, children }: RingProps) => (
  <div className="relative grid place-items-center" style={{ width: size, height: size }}>
    <svg viewBox="0 0 100 100" aria-hidden="true" className={clsx("absolute inset-0 -rotate-90", tone)}>
      <circle cx="50" cy="50" r="46" fill="none" stroke="var(--track)" strokeWidth="7" />
      <circle
        cx="50"
        cy="50"
        r="46"
        fill="none"
        stroke="currentColor"
        strokeWidth="7"
        strokeLinecap="round"
        pathLength="100"
        strokeDasharray={`${100 * part} 100`}
        className={clsx(
          "duration-700 motion-safe:transition-[stroke-dasharray]",
          grows && "ring-grows",
          part === 0 && "invisible",
        )}
      />
    </svg>
    <div className="relative text-center">{children}</div>
  </div>
);
