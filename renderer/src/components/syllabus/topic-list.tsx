import { ChevronDown } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import type { TopicCoverage } from "~/lib/plan/syllabus-coverage.ts";
import type { InstalledTopic } from "~/lib/syllabus/use-installed-syllabus.ts";

interface TopicListProps {
  topics: InstalledTopic[];
  subject: string;
  onMark: (skillId: string, isMarked: boolean) => void;
}

export const TopicList = ({ topics, subject, onMark }: TopicListProps) => (
  <div className="surface rows">
    {topics.map((topic) => (
      <details key={topic.id} name="open-topic" className="topic-entry">
        <summary className="row">
          <span className="strong min-w-0 flex-1">
            {topic.part && <span className="font-normal text-muted-foreground">{topic.part} · </span>}
            {topic.topic}
          </span>
          <CoverageBadge coverage={topic.coverage} />
          <ChevronDown size={20} className="chevron" />
        </summary>
        <div className="grid gap-4 px-5 pt-1 pb-5">
          <div className="flex flex-wrap gap-2.5">
            <Action compact href={pathTo("test-setup", { subject, skill: topic.id, topic: topic.topic })}>
              Practise this topic
            </Action>
            {topic.coverage?.selfMarked ? (
              <Action kind="secondary" compact onClick={() => onMark(topic.id, false)}>
                Undo “studied”
              </Action>
            ) : (
              <Action kind="secondary" compact onClick={() => onMark(topic.id, true)}>
                I've studied this
              </Action>
            )}
          </div>
          {topic.content && <p className="max-w-[65ch]">{topic.content}</p>}
          <Bullets title="Subtopics" lines={topic.subtopics} />
          <Bullets title="Objectives" lines={topic.objectives} />
        </div>
      </details>
    ))}
  </div>
);

const Bullets = ({ title, lines }: { title: string; lines: string[] }) =>
  lines.length > 0 && (
    <section>
      <h3 className="label">{title}</h3>
      <ul className="mt-1 list-disc pl-5">
        <Each of={lines}>{(line) => <li>{line}</li>}</Each>
      </ul>
    </section>
  );

const COVERAGE_LABELS = {
  "not-started": "Not started",
  started: "Started",
  covered: "Covered",
  strong: "Strong",
};
const TONES = { "not-started": "plain", started: "blue", covered: "right", strong: "right" } as const;

function CoverageBadge({ coverage }: { coverage: TopicCoverage | undefined }) {
  const status = coverage?.status ?? "not-started";
  const isTicked = coverage?.selfMarked && status === "covered";
  return <Pill tone={TONES[status]}>{isTicked ? "Ticked off by you" : COVERAGE_LABELS[status]}</Pill>;
}
