import clsx from "clsx";
import { Check, X } from "lucide-react";
import type { ReactNode } from "react";

interface LozengeProps {
  /** Right and wrong show their mark instead of the letter, which is still read out. */
  state?: "chosen" | "right" | "wrong";
  className?: string;
  children?: ReactNode;
}

/** A shaded answer: the letter of an option, the number of a question. */
export function Lozenge({ state, className, children }: LozengeProps) {
  const Mark = state === "right" ? Check : state === "wrong" ? X : null;
  return (
    <span className={clsx("lozenge relative", state, className)}>
      {Mark && <Mark size={17} />}
      {Mark ? <span className="sr-only">{children}</span> : children}
    </span>
  );
}
