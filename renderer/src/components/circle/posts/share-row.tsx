import clsx from "clsx";
import type { ReactNode } from "react";
import "../circle.css";

interface ShareRowProps {
  isChosen: boolean;
  /** The percentage of students who chose this option; null while it is hidden. */
  share: number | null;
  tone?: "right" | "wrong" | "mine";
  disabled?: boolean;
  onChoose: () => void;
  className?: string;
  children: ReactNode;
}

/** An option of a poll or a question. The background fills in proportion to its share. */
export const ShareRow = ({
  isChosen,
  share,
  tone,
  disabled,
  onChoose,
  className,
  children,
}: ShareRowProps) => (
  // biome-ignore lint/a11y/useSemanticElements: a native radio button can't be unchecked by pressing it again
  <button
    type="button"
    role="radio"
    aria-checked={isChosen}
    // Not `disabled`, because the pressed option would lose the focus while the answer is sent.
    aria-disabled={disabled}
    onClick={disabled ? undefined : onChoose}
    className={clsx("share-row", share !== null && "told", tone, className)}
    style={{ "--share": `${share ?? 0}%` }}
  >
    {children}
    {share !== null && <span className="label ml-auto flex-none tabular-nums">{share}%</span>}
  </button>
);
