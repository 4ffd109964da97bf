import clsx from "clsx";

interface ProgressProps {
  /** 0 to 100. */
  value: number;
  /** What is under way, for screen readers; the number belongs beside the bar, in words. */
  label: string;
  /** Yellow where it needs work, green where it is good. */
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
