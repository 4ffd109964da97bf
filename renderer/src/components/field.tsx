import clsx from "clsx";
import { Slot } from "radix-ui";
import { type ComponentProps, type ReactElement, type ReactNode, useId } from "react";

interface FieldProps {
  label: ReactNode;
  /** A quiet line under the control. */
  note?: ReactNode;
  /** What is wrong and how to put it right; takes the note's place. */
  error?: ReactNode;
  className?: string;
  /** The control: an `Input`, `TextArea` or `Select`. */
  children: ReactElement;
}

/** A labelled control with what there is to say about it. */
export function Field({ label, note, error, className, children }: FieldProps) {
  const id = useId();
  const remark = error || note;
  return (
    <div className={clsx("grid gap-1.5", className)}>
      <label htmlFor={id} className="label">
        {label}
      </label>
      <Slot.Root
        id={id}
        aria-invalid={error ? true : undefined}
        aria-describedby={remark ? `${id}-remark` : undefined}
      >
        {children}
      </Slot.Root>
      {remark && (
        <p id={`${id}-remark`} className={clsx("note", error && "text-destructive")}>
          {remark}
        </p>
      )}
    </div>
  );
}

export const Input = ({ className, ...props }: ComponentProps<"input">) => (
  <input className={clsx("input", className)} {...props} />
);

/** Grows with its text. */
export const TextArea = ({ className, ...props }: ComponentProps<"textarea">) => (
  <textarea className={clsx("input", className)} {...props} />
);
