import { ErrorBoundary } from "~/components/error-boundary.tsx";
import { questionById } from "~/lib/learn/player/lesson-questions.ts";
import type { LessonRun } from "~/lib/learn/player/use-lesson-run.ts";
import { QuestionView } from "../question-view.tsx";

interface StepQuestionProps {
  run: LessonRun;
  id: string;
  badge?: string;
  onStep: (index: number) => void;
}

/** A question of the current step with the student's progress. */
export function StepQuestion({ run, id, badge, onStep }: StepQuestionProps) {
  const { doc, state } = run;
  const question = questionById(doc, id);
  if (!question) return null;
  const entry = state.q[id];
  const taughtIn = doc.steps.findIndex((step) => step.id === question.teaches);
  const isElsewhere = taughtIn !== -1 && taughtIn !== state.step;
  const hasHints = doc.steps[state.step]?.kind !== "check";
  return (
    <ErrorBoundary fallback={<p className="note">This question can't be shown.</p>}>
      <QuestionView
        q={question}
        seed={state.seed}
        badge={badge}
        status={!entry || (entry.open && entry.tries === 0) ? "asking" : entry.open ? "retry" : "settled"}
        given={entry?.answer ?? null}
        correct={entry?.correct ?? false}
        feedback={run.feedbackTo(entry?.answer)}
        hintsUsed={entry?.hints ?? 0}
        onHint={hasHints ? () => run.takeHint(id) : null}
        onAnswer={(answer) => run.answer(id, answer)}
        onReview={isElsewhere ? () => onStep(taughtIn) : undefined}
        reviewTitle={doc.steps[taughtIn]?.title}
      />
    </ErrorBoundary>
  );
}
