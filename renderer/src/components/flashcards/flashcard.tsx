import clsx from "clsx";
import { IndexCard } from "~/components/index-card.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { RichText } from "~/components/rich-text.tsx";
import type { StudyCard } from "~/lib/flashcards/study-session.ts";
import { spoken } from "~/lib/learn/inline-markup.ts";
import { sayFormulas } from "~/lib/rich-text/math.ts";
import { titleFace } from "~/lib/words/title-face.ts";

interface FlashcardProps {
  card: StudyCard;
  position: number;
  isFlipped: boolean;
  isLast: boolean;
  onFlip: () => void;
}

export const Flashcard = ({ card, isFlipped, ...props }: FlashcardProps) => (
  <IndexCard
    {...props}
    isFlipped={isFlipped}
    label={isFlipped ? "Showing the answer. Flip back to the question" : "Flip to see the answer"}
    spoken={sayFormulas(isFlipped ? card.a : card.q, spoken)}
    mark={<Pill>Box {card.box}</Pill>}
    front={<RichText className={clsx("front", titleFace(card.q))}>{card.q}</RichText>}
    back={<RichText className="back">{card.a}</RichText>}
    hint={
      <>
        Click, or press <Kbd>Space</Kbd>, to flip
      </>
    }
  />
);
