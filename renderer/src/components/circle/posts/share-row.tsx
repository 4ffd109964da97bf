import clsx from "clsx";
import type { ReactNode } from "react";
import "../circle.css";

interface ShareRowProps {
  isChosen: boolean;
  /** How many of a hundred chose it; null while that is not told. */
  share: number | null;
  tone?: "right" | "wrong" | "mine";
  disabled?: boolean;
  onChoose: () => void;
  className?: string;
  children: ReactNode;
}

/** An option that others have chosen from too. Its ground is filled as far as its share goes. */
export const ShareRow = ({
  isChosen,
  share,
  tone,
  disabled,
  onChoose,
  className,
  children,
}: ShareRowProps) => (
  // biome-ignore lint/a11y/useSemanticElements: a radio can't be pressed again to take the choice back
  <button
    type="button"
    role="radio"
    aria-checked={isChosen}
    disabled={disabled}
    onClick={onChoose}
    className={clsx("share-row", share !== null && "told", tone, className)}
    style={{ "--share": `${share ?? 0}%` }}
  >
    {children}
    {share !== null && <span className="label ml-auto flex-none tabular-nums">{share}%</span>}
  </button>
);

/** In whole percent; of nothing, nothing. */
export const shareOf = (part: number, total: number) => (total > 0 ? Math.round((part / total) * 100) : 0);
