import clsx from "clsx";
import { Check, X } from "lucide-react";
import type { ReactNode } from "react";

interface LozengeProps {
  /** "right" and "wrong" show an icon instead of the letter. Screen readers still read the letter. */
  state?: "chosen" | "right" | "wrong";
  className?: string;
  children?: ReactNode;
}

/** A filled answer-sheet bubble with an option's letter or a question's number. */
export function Lozenge({ state, className, children }: LozengeProps) {
  const Mark = state === "right" ? Check : state === "wrong" ? X : null;
  return (
    <span className={clsx("lozenge relative", state, className)}>
      {Mark && <Mark size={17} />}
      {Mark ? <span className="sr-only">{children}</span> : children}
    </span>
  );
}
