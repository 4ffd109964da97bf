import { useRef, useState } from "react";
import type { LessonDoc } from "#common/learn/documents.ts";
import type { LessonState } from "#common/learn/learner-records.ts";
import type { LessonAnswer } from "#common/learn/questions.ts";
import { recordEvent, saveLessonState } from "../records/store.ts";
import { answer, takeHint } from "./lesson-answers.ts";
import { finish } from "./lesson-outcome.ts";
import { goTo, resumeLesson, setRecall, startLesson } from "./lesson-run.ts";

export type LessonRun = ReturnType<typeof useLessonRun>;

/**
 * A student's way through a lesson. Everything they do is stored at once; only opening a lesson leaves no trace.
 * `stepId` is where the address wants to begin.
 */
export function useLessonRun(doc: LessonDoc, saved: LessonState | null, stepId: string | null) {
  const [seed] = useState(() => saved?.seed ?? `${doc.id}-${Date.now()}`);
  const [state, setState] = useState(() => {
    const resumed = resumeLesson(doc, saved, seed, Date.now());
    const wanted = doc.steps.findIndex(({ id }) => id === stepId);
    return wanted === -1 ? resumed : goTo(doc, resumed, wanted, Date.now());
  });
  /** What was said to each answer. Not to each question: after three misses the first one comes again. */
  const [feedback, setFeedback] = useState(new Map<LessonAnswer, string | null>());
  const askedAt = useRef(Date.now());

  const commit = (next: LessonState) => {
    setState(next);
    // The lesson goes on even when the computer can't keep it.
    saveLessonState(next).catch(() => {});
  };

  return {
    doc,
    state,
    feedbackTo: (given: LessonAnswer | null = null) => (given && feedback.get(given)) ?? null,
    goTo(step: number) {
      askedAt.current = Date.now();
      commit(goTo(doc, state, step, Date.now()));
    },
    /** False when the answer can't be marked. */
    answer(questionId: string, given: LessonAnswer) {
      const now = Date.now();
      const result = answer(doc, state, questionId, given, now, now - askedAt.current);
      if (!result.valid) return false;
      askedAt.current = now;
      setFeedback(new Map(feedback).set(given, result.feedback));
      commit(result.state);
      if (result.event) recordEvent(result.event).catch(() => {});
      return true;
    },
    takeHint: (questionId: string) => commit(takeHint(doc, state, questionId, Date.now())),
    rateRecall: (rating: number) => commit(setRecall(state, rating, Date.now())),
    finish: () => commit(finish(doc, state, Date.now())),
    restart() {
      askedAt.current = Date.now();
      commit(startLesson(doc, `${seed}-${Date.now()}`, Date.now()));
    },
  };
}
