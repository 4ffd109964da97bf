import { recordMockCompleted, recordTestCompleted } from "~/lib/plan/task-completion.ts";
import { recordTestResults } from "~/lib/readiness/result-recording.ts";
import { queueAttempt } from "../history/attempt-upload.ts";
import { appendTestHistory } from "../history/history.ts";
import { recordMistakes } from "../history/mistake-ledger.ts";
import {
  computeTestResult,
  flattenResultQuestions,
  getSubQuestions,
  sumOf,
  type TestResult,
} from "../results.ts";
import { isAnswerCorrect, isAnswered } from "../stored-question.ts";
import { clearActiveTestSession, isOverdue, type TestSession } from "../test-session.ts";
import type { Sitting } from "./sitting.ts";

type FinishedTest = Omit<Sitting, "position" | "endsAt">;

export function resultOf(test: FinishedTest, now: Date) {
  const { session, subjects, questions, durationSeconds, remainingSeconds } = test;
  const answered = subjects.map(({ id, name }) => ({ id, name, questions: questions[id] ?? [] }));
  const timeTaken = Math.max(0, durationSeconds - remainingSeconds);
  const result = computeTestResult(session.mode, timeTaken, answered, now);
  const { source, missedOnly, examBody } = session;
  return {
    ...result,
    ...(examBody && { examBody }),
    ...(source && { source }),
    ...(missedOnly && { missedOnly }),
  };
}

/** Hands in what is left of a hall's test whose deadline has passed. False when there is none, or no room for it. */
export function handInOverdue(session: TestSession | null, now: Date) {
  if (!session?.run || !isOverdue(session, now)) return false;
  return keepResult(resultOf({ session, ...session.run, remainingSeconds: 0 }, now));
}

/**
 * Saves a finished test and ends it. False when the storage has no room for the result; the test then goes on.
 * `upload` has the account hear of it, `tellLearner` the learner model.
 */
export function keepResult(result: TestResult, { upload = queueAttempt, tellLearner = recordAnswers } = {}) {
  if (!appendTestHistory(result)) return false;
  // The running test goes first: in a full storage its room is what the mistakes need.
  const steps = [clearActiveTestSession, recordMistakes, upload, tellLearner, tickStudyTasks];
  for (const step of steps) {
    try {
      step(result);
    } catch {
      // The result is safe; what else follows from it must not keep the student from seeing it.
    }
  }
  return true;
}

function recordAnswers(result: TestResult) {
  const answered = flattenResultQuestions(result).flatMap(({ q }) => (isAnswered(q) ? q : []));
  const outcomes = answered.map((question) => ({ correct: isAnswerCorrect(question) }));
  void recordTestResults(answered, outcomes, Date.parse(result.timestamp));
}

function tickStudyTasks(result: TestResult) {
  for (const { name } of result.subjects) {
    const skills = getSubQuestions(result, name).flatMap(({ skillId, topic }) => skillId || topic || []);
    recordTestCompleted(name, skills);
  }
  if (isWholeMock(result)) recordMockCompleted();
}

/** As long as an examination, and not left blank: the half-length papers of the mock page have at most 120 questions. */
const isWholeMock = ({ mode, subjects }: TestResult) =>
  mode === "exam" &&
  subjects.length >= 4 &&
  sumOf(subjects).total > 120 &&
  subjects.some(({ total, unanswered }) => unanswered < total);
