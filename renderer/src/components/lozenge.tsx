import clsx from "clsx";
import { Check, X } from "lucide-react";
import type { ReactNode } from "react";

interface LozengeProps {
  /** Right and wrong show their mark instead of the letter. */
  state?: "chosen" | "right" | "wrong";
  className?: string;
  children?: ReactNode;
}

/** A shaded answer: the letter of an option, the number of a question. */
export function Lozenge({ state, className, children }: LozengeProps) {
  return (
    <span className={clsx("lozenge", state, className)}>
      {state === "right" ? <Check size={17} /> : state === "wrong" ? <X size={17} /> : children}
    </span>
  );
}
