import "./index-card.css";
import clsx from "clsx";
import type { ReactNode } from "react";

interface IndexCardProps {
  /** The next card comes as it is; only a card that stays turns over. */
  position: number;
  isFlipped: boolean;
  isLast: boolean;
  onFlip: () => void;
  /** What a press does, for screen readers. */
  label: string;
  /** The words of the side that shows. */
  spoken: string;
  /** At the right of the question's head. */
  mark?: ReactNode;
  /** Of the class "front". */
  front: ReactNode;
  /** Of the class "back". */
  back: ReactNode;
  /** Under the question. */
  hint: ReactNode;
}

/** A card of paper with a question on one side and its answer on the other. */
export function IndexCard(props: IndexCardProps) {
  const { position, isFlipped, isLast, onFlip, label, spoken, mark, front, back, hint } = props;
  return (
    <>
      <p role="status" className="sr-only">
        {spoken}
      </p>
      <button
        type="button"
        aria-pressed={isFlipped}
        aria-label={label}
        onClick={onFlip}
        className={clsx("index-card", isLast && "last")}
      >
        <span key={position} className="both-sides">
          <span className="side">
            <span className="head">Question {mark}</span>
            {front}
            <span className="note">{hint}</span>
          </span>
          <span className="side">
            <span className="head">Answer</span>
            {back}
          </span>
        </span>
      </button>
    </>
  );
}
