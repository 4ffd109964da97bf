import type { Ref } from "react";
import { Action } from "~/components/action.tsx";
import { Select } from "~/components/select.tsx";
import { buildPatSession } from "~/lib/practice/session-builders.ts";
import { useStartTest } from "~/lib/practice/setup/use-start-test.ts";
import { useQuestionSearch, useSyllabus, useTopicQuestions } from "~/lib/use-question-bank.ts";
import { counted } from "~/lib/words/counted.ts";

/** The selected topic. */
export interface Aim {
  subject: string;
  /** Id of a syllabus node; empty if none is selected. */
  topicId: string;
}

interface TargetedPracticeProps {
  subjects: string[];
  aim: Aim;
  onAim: (aim: Aim) => void;
  topicsRef: Ref<HTMLSelectElement>;
}

const NO_TOPIC = { id: "", label: "— Select a topic —" };
const MAX_QUESTIONS = 40;

export function TargetedPractice({ subjects, aim, onAim, topicsRef }: TargetedPracticeProps) {
  const { subject, topicId } = aim;
  const { data: syllabus = [] } = useSyllabus(subject);
  const node = syllabus.find(({ id }) => id === topicId);
  const own = useTopicQuestions(subject, node?.id, MAX_QUESTIONS);
  // Searching by words also finds other topics, so it is only used for topics without own questions.
  const hasOwn = own.isFetching || Boolean(own.data?.length);
  const words = node && !hasOwn ? node.keywords.join(" ") || node.topic : null;
  const search = useQuestionSearch(subject, words, MAX_QUESTIONS);
  const startTest = useStartTest();

  const isLoading = own.isFetching || search.isFetching;
  const found = isLoading ? undefined : words ? search.data : own.data;
  // The suggested subject may have been removed from this computer.
  const names = [...new Set([...subjects, subject])];
  return (
    <section className="card grid gap-2">
      <h2 className="lead mb-1">Targeted Practice</h2>
      <Select
        aria-label="Subject"
        className="w-full"
        items={names.map((name) => ({ id: name, label: name || "No subjects yet" }))}
        value={subject}
        onChange={(name) => onAim({ subject: name, topicId: "" })}
      />
      <Select
        ref={topicsRef}
        aria-label="Topic"
        className="w-full py-1.5 leading-snug whitespace-normal"
        items={[NO_TOPIC, ...syllabus.map(({ id, topic }) => ({ id, label: topic }))]}
        value={topicId}
        onChange={(id) => onAim({ subject, topicId: id })}
      />
      <p role="status" className={found?.length ? "label text-success" : "note"}>
        {isLoading ? "Loading…" : found && `${counted(found.length, "question")} found`}
      </p>
      <Action
        kind="secondary"
        compact
        disabled={!found?.length}
        onClick={() => found && startTest(buildPatSession(subject, found))}
      >
        Start Practice
      </Action>
    </section>
  );
}
