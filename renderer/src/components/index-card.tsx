import "./index-card.css";
import clsx from "clsx";
import type { ReactNode } from "react";

interface IndexCardProps {
  /**
   * The card's index in the deck. A change shows the next card at once; only a card that stays is turned over with an
   * animation.
   */
  position: number;
  isFlipped: boolean;
  isLast: boolean;
  onFlip: () => void;
  /** The button's accessible name. */
  label: string;
  /** The text of the visible side, for screen readers. */
  spoken: string;
  /** Content at the right of the question's header. */
  mark?: ReactNode;
  /** The question side, an element with the class "front". */
  front: ReactNode;
  /** The answer side, an element with the class "back". */
  back: ReactNode;
  /** A hint below the question. */
  hint: ReactNode;
}

/** A flashcard with a question on the front and its answer on the back. */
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
