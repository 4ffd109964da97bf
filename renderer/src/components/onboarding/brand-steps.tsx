import clsx from "clsx";
import { Check } from "lucide-react";

interface BrandStepsProps {
  steps: readonly { label: string; description: string }[];
  /** The index of the current step, or -1 if there is none. */
  current: number;
}

/** Shows the progress as filled bubbles. */
export const BrandSteps = ({ steps, current }: BrandStepsProps) => (
  <ol className="brand-steps">
    {steps.map(({ label, description }, position) => (
      <li
        key={label}
        aria-current={position === current ? "step" : undefined}
        className={clsx(position < current && "done")}
      >
        <i>{position < current ? <Check size={16} aria-label="Done" /> : position + 1}</i>
        <span>
          <b className="strong block">{label}</b>
          <span className="note">{description}</span>
        </span>
      </li>
    ))}
  </ol>
);
