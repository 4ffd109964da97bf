import { ArrowLeft, ArrowRight } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import { Progress } from "~/components/progress.tsx";
import { subjectColours } from "~/components/subject-dot.tsx";
import { cardOf, tallyOf } from "~/lib/flashcards/study-session.ts";
import type { Study } from "~/lib/flashcards/use-study.ts";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { Flashcard } from "./flashcard.tsx";
import { UndoGrade } from "./undo-grade.tsx";

export function StudyView({ study, subject }: { study: Study; subject: string }) {
  const { session, flip, grade, undo, move, toDecks } = study;
  const { cards, position, isFlipped, lastGrade } = session;
  const { known, unknown } = tallyOf(session);
  const card = cardOf(session);

  usePageKeys({
    " ": flip,
    Enter: flip,
    ...(isFlipped && {
      1: () => grade("unknown"),
      ArrowLeft: () => grade("unknown"),
      2: () => grade("known"),
      ArrowRight: () => grade("known"),
    }),
    Backspace: undo,
    Escape: toDecks,
  });

  return (
    <div className="subject" style={subjectColours(subject)}>
      <div className="mb-3.5 flex items-center gap-3.5 px-1">
        <span className="label">
          Card {position + 1} of {cards.length}
        </span>
        <Progress
          label="Graded cards"
          value={(100 * (known + unknown)) / Math.max(1, cards.length)}
          className="flex-1"
        />
        <span className="note">{known} known</span>
        <span className="note">{unknown} learning</span>
      </div>
      {card && (
        <Flashcard
          card={card}
          isFlipped={isFlipped}
          isLast={position === cards.length - 1}
          onFlip={flip}
          position={position}
        />
      )}
      <div className="mt-6 grid grid-cols-2 gap-3">
        <Action kind="secondary" className="min-h-14" disabled={!isFlipped} onClick={() => grade("unknown")}>
          <Kbd className="key-cap border-destructive text-destructive">1</Kbd>
          Still learning
        </Action>
        <Action kind="secondary" className="min-h-14" disabled={!isFlipped} onClick={() => grade("known")}>
          <Kbd className="key-cap border-success text-success">2</Kbd>I know it
        </Action>
      </div>
      <div className="mt-3.5 flex items-center gap-0.5">
        <IconButton
          icon={ArrowLeft}
          label="Previous card"
          disabled={position === 0}
          onClick={() => move(-1)}
        />
        <UndoGrade disabled={!lastGrade} onClick={undo} />
        <IconButton icon={ArrowRight} label="Skip without grading" onClick={() => move(1)} />
        <KeyHints />
      </div>
    </div>
  );
}

const KEYS = [
  ["Space", "flip"],
  ["1", "still learning"],
  ["2", "know it"],
  ["Backspace", "undo"],
  ["Esc", "decks"],
];

const KeyHints = () => (
  <div aria-hidden className="key-hints ml-auto gap-3">
    {KEYS.map(([key, effect]) => (
      <span key={key}>
        <Kbd>{key}</Kbd> {effect}
      </span>
    ))}
  </div>
);
