import clsx from "clsx";
import { BookOpen, Compass, FileText, type LucideIcon, Milestone } from "lucide-react";
import { useState } from "react";
import type { ContentBlock } from "#common/learn/blocks.ts";
import type { ExploreLink, StreamCardDoc } from "#common/learn/documents.ts";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { learnHref } from "~/lib/learn/learn-href.ts";
import type { Concept } from "~/lib/learn/stream/interruption.ts";
import { recordStreamAnswer } from "~/lib/learn/stream/stream-event.ts";
import { subjectName } from "~/lib/subjects/subject-names.ts";
import { AskedQuestion } from "../asked-question.tsx";
import { Blocks } from "../blocks.tsx";
import { FigureView } from "../figure/figure-view.tsx";

interface CardWorkProps {
  card: StreamCardDoc;
  /** The blocks that aren't beside the card's title. */
  blocks: ContentBlock[];
  onExplore: (concept: Concept) => void;
}

/** The button that showed the text has disappeared. Without this, the focus would go to the top of the page. */
const takeFocus = (text: HTMLElement | null) => text?.focus();

/** The interactive half of a card: figure, question and links. */
export function CardWork({ card, blocks, onExplore }: CardWorkProps) {
  const { questions, reveal, explore } = card;
  const [question] = questions;
  const [revealedBy, setRevealedBy] = useState<"answer" | "button" | null>(question ? null : "answer");
  const [shownAt] = useState(Date.now);
  const [first, ...others] = blocks;
  const board = !question && first?.b === "figure" ? first : undefined;

  function keep(correct: boolean) {
    setRevealedBy("answer");
    if (!question) return;
    const at = Date.now();
    // The stream continues even if the answer can't be stored.
    recordStreamAnswer({ card, question, correct, at, ms: at - shownAt }).catch(() => {});
  }

  return (
    <div className={clsx("stream-half stream-work", board && "with-board")}>
      {board && <FigureView figure={board.figure} alt={board.alt} caption={board.caption} />}
      <div>
        <Blocks blocks={board ? others : blocks} />
        {question && (
          <AskedQuestion question={question} seed={card.id} onMarked={({ correct }) => keep(correct)} />
        )}
        {reveal && revealedBy && (
          <div
            ref={revealedBy === "button" ? takeFocus : undefined}
            tabIndex={-1}
            className="reading outline-none"
          >
            <Blocks blocks={reveal} />
          </div>
        )}
        {reveal && !revealedBy && (
          <Action
            kind="secondary"
            compact
            className="justify-self-start"
            onClick={() => setRevealedBy("button")}
          >
            Show me why
          </Action>
        )}
        {explore.length > 0 && (
          <fieldset className="stream-ways">
            <legend className="label mb-2 text-muted-foreground">Go deeper</legend>
            <Each of={explore}>{(link) => <WayOn link={link} onExplore={onExplore} />}</Each>
          </fieldset>
        )}
      </div>
    </div>
  );
}

const WAY_ICONS: Record<string, LucideIcon> = {
  lesson: BookOpen,
  practice: FileText,
  prerequisite: Milestone,
};

function WayOn({ link, onExplore }: { link: ExploreLink; onExplore: CardWorkProps["onExplore"] }) {
  const { kind, target, label } = link;
  const Icon = WAY_ICONS[kind] ?? Compass;
  const href = pageOf(link);
  return (
    <Action
      kind="secondary"
      compact
      {...(href ? { href } : { onClick: () => onExplore({ id: target, label }) })}
    >
      <Icon size={18} />
      {label}
    </Action>
  );
}

/** Lessons and past questions open as pages; other links stay inside the stream. */
function pageOf({ kind, target }: ExploreLink) {
  if (kind === "practice") return learnHref.practise(subjectName(target));
  if (kind !== "lesson") return undefined;
  const [lesson = "", step] = target.split("#");
  return learnHref.lesson(lesson, step);
}
