import clsx from "clsx";
import { Bookmark, Flag, type LucideIcon, Sparkles } from "lucide-react";
import { Pressable, type PressableProps } from "~/components/pressable.tsx";
import { subjectColours } from "~/components/subject-dot.tsx";
import { plain } from "~/lib/learn/inline-markup.ts";
import type { Concept } from "~/lib/learn/stream/interruption.ts";
import type { StreamPick } from "~/lib/learn/stream/select-cards.ts";
import { spreadOf } from "~/lib/learn/stream/spread.ts";
import { tutorPathFor } from "~/lib/learn/stream/tutor-question.ts";
import { subjectName } from "~/lib/subjects/subject-names.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { Blocks } from "../blocks.tsx";
import type { ReportTarget } from "../use-report.tsx";
import { CardWork } from "./card-work.tsx";

interface StreamCardProps {
  pick: StreamPick;
  /** Starts at 1. */
  position: number;
  isSaved: boolean;
  onSave: () => void;
  onReport: (target: ReportTarget) => void;
  onExplore: (concept: Concept) => void;
}

/** A card in two halves: the topic on the left, the activity on the right. */
export function StreamCard({ pick, position, isSaved, onSave, onReport, onExplore }: StreamCardProps) {
  const { card, why } = pick;
  const { id, version, subject, archetype, hook, examinable } = card;
  const { opening, rest } = spreadOf(card);
  return (
    <section aria-label={`Card ${position}`} tabIndex={-1} className="stream-card">
      <article className="surface subject" style={subjectColours(subjectName(subject))}>
        <div className="stream-half bg-subject-tint">
          <p className="mb-4.5 flex flex-wrap gap-x-2.5">
            <span className="label">{ARCHETYPE_LABELS[archetype] ?? "Card"}</span>
            <span className="note">
              {why}
              {!examinable && " · not in the exam"}
            </span>
          </p>
          <h2 className={clsx("stream-hook", titleFace(hook))}>{plain(hook)}</h2>
          <Blocks blocks={opening} />
        </div>
        <CardWork card={card} blocks={rest} onExplore={onExplore} />
      </article>
      <div className="stream-actions">
        <StreamActionButton
          icon={Bookmark}
          label={isSaved ? "Saved" : "Save"}
          aria-pressed={isSaved}
          onClick={onSave}
        />
        <StreamActionButton icon={Sparkles} label="Ask Zorby" href={tutorPathFor(card)} />
        <StreamActionButton
          icon={Flag}
          label="Report"
          onClick={() => onReport({ type: "card", id, version, where: "card" })}
        />
      </div>
    </section>
  );
}

const ARCHETYPE_LABELS: Record<string, string> = {
  visual: "See it",
  experiment: "Try it",
  predict: "Predict",
  mistake: "Find the mistake",
  model: "Picture it",
  compare: "Compare",
  worked: "Worked example",
  exam: "In the exam",
  world: "In real life",
  synthesis: "Put it together",
  definition: "Definition",
  recall: "Quick check",
};

interface StreamActionButtonProps extends PressableProps {
  icon: LucideIcon;
  label: string;
}

const StreamActionButton = ({ icon: Icon, label, ...props }: StreamActionButtonProps) => (
  <Pressable className="stream-action" {...props}>
    <span>
      <Icon size={20} />
    </span>
    {label}
  </Pressable>
);
