import clsx from "clsx";
import { Kbd } from "~/components/key-cap.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { RichText } from "~/components/rich-text.tsx";
import type { StudyCard } from "~/lib/flashcards/study-session.ts";
import { spoken } from "~/lib/learn-v2/inline-markup.ts";
import { sayFormulas } from "~/lib/rich-text/math.ts";
import { titleFace } from "~/lib/title-face.ts";

interface IndexCardProps {
  card: StudyCard;
  /** The next card comes as it is; only a card that stays turns over. */
  position: number;
  isFlipped: boolean;
  isLast: boolean;
  onFlip: () => void;
}

export function IndexCard({ card, position, isFlipped, isLast, onFlip }: IndexCardProps) {
  return (
    <>
      <p role="status" className="sr-only">
        {sayFormulas(isFlipped ? card.a : card.q, spoken)}
      </p>
      <button
        type="button"
        aria-pressed={isFlipped}
        aria-label={isFlipped ? "Showing the answer. Flip back to the question" : "Flip to see the answer"}
        onClick={onFlip}
        className={clsx("index-card", isLast && "last")}
      >
        <span key={position} className="both-sides">
          <span className="side">
            <span className="head">
              Question <Pill>Box {card.box}</Pill>
            </span>
            <RichText className={clsx("front", titleFace(card.q))}>{card.q}</RichText>
            <span className="note">
              Click, or press <Kbd>Space</Kbd>, to flip
            </span>
          </span>
          <span className="side">
            <span className="head">Answer</span>
            <RichText className="back">{card.a}</RichText>
          </span>
        </span>
      </button>
    </>
  );
}
