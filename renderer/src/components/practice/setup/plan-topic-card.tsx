import { Action } from "~/components/action.tsx";
import { MissingSubjects } from "~/components/subjects/missing-subjects.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { buildPatSession } from "~/lib/practice/session-builders.ts";
import type { PlanTopic } from "~/lib/practice/setup/setup-request.ts";
import { useStartTest } from "~/lib/practice/setup/use-start-test.ts";
import { useTopicQuestions } from "~/lib/use-question-bank.ts";
import { counted } from "~/lib/words/counted.ts";

/** Practice on the topic in the URL, to which the plan, the syllabus or a lesson links. */
export function PlanTopicCard({ subject, skillId, topic }: PlanTopic) {
  const { data: questions = [], isLoading } = useTopicQuestions(subject, skillId);
  const startTest = useStartTest();
  return (
    <section className="card blue flex flex-wrap items-center gap-x-5 gap-y-3 py-3.5">
      <div className="min-w-72 flex-1">
        <p className="label text-accent-foreground">{subject}</p>
        <h2 className="lead">Practise {topic || "this topic"}</h2>
        <p role="status">{isLoading ? "Finding questions on this topic…" : remarkOn(questions.length)}</p>
      </div>
      {questions.length > 0 ? (
        <Action onClick={() => startTest(buildPatSession(subject, questions))}>Start practice</Action>
      ) : (
        !isLoading && (
          <div className="flex flex-wrap items-center gap-3">
            <MissingSubjects names={[subject]} />
            <Action kind="secondary" href={pathTo("test-setup", { mode: "practice" })}>
              Practise {subject}
            </Action>
          </div>
        )
      )}
    </section>
  );
}

function remarkOn(count: number) {
  if (count === 0) {
    return "No questions on this computer are tagged to this topic yet. Practise the subject instead, or update it in Subject Manager.";
  }
  return `${counted(count, "question")} on this topic, with answers explained as you go.`;
}
