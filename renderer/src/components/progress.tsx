import clsx from "clsx";

interface ProgressProps {
  /** From 0 to 100. */
  value: number;
  /** The accessible name. The page shows the value as text beside the bar. */
  label: string;
  /** "warm" is yellow and means that work is needed, "right" is green. */
  tone?: "blue" | "right" | "warm";
  className?: string;
}

export function Progress({ value, label, tone, className }: ProgressProps) {
  const percent = Math.round(Math.min(Math.max(value, 0), 100));
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      className={clsx("progress", tone, className)}
    >
      <i style={{ width: `${percent}%` }} />
    </div>
  );
}
