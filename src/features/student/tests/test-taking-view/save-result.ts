import { results } from "#common/api/results.ts";
import { currentOwner, currentStudent } from "~/lib/practice/history/sync-status.ts";
import { flattenResultQuestions, getSubQuestions, type TestResult } from "~/lib/practice/results.ts";
import { keepResult } from "~/lib/practice/sitting/submission.ts";
import {
  isAnswerCorrect,
  isAnswered,
  letterOf,
  type StoredQuestion,
} from "~/lib/practice/stored-question.ts";
import { recordEvents } from "~/lib/readiness/result-recording.ts";
import { VorovaduZuz } from "../../../../shared/services/apiClient.ts";
import { ZadadoviDodidez } from "../../../../shared/services/historySync.ts";

/** Saves a finished test. Returns false if the storage is full. Without an account, also sends it to the server. */
export function saveResult(result: TestResult) {
  if (!keepResult(result, { upload: ZadadoviDodidez.queueAttempt, tellLearner: recordAnswers })) return false;
  if (!currentOwner()) postResult(result);
  return true;
}

/** Records the answers for these pages' learner model, which stores them by student. */
function recordAnswers(result: TestResult) {
  const student = currentStudent();
  const studentId = String(student?.email || student?.id || "local");
  const events = flattenResultQuestions(result).flatMap(({ q: question }) => {
    if (!isAnswered(question) || !question.skillId) return [];
    return {
      id: `${studentId}:${result.id}:${question.id}`,
      studentId,
      itemId: question.id,
      skillIds: [question.skillId],
      difficulty: 0,
      correct: isAnswerCorrect(question),
      timestamp: Date.parse(result.timestamp),
      responseTimeMs: null,
      chosenOptionId: chosenLetter(question),
    };
  });
  void recordEvents(events);
  // Logged at once, as the page is left before the events are recorded.
  if (events.length > 0) console.info(`[testtaking] emitted ${events.length} mastery events`);
}

function postResult(result: TestResult) {
  for (const { name, score, total, correct, wrong } of result.subjects) {
    const questions = getSubQuestions(result, name).filter(({ id }) => id);
    const body = {
      subject: name,
      year: result.mode,
      score,
      total,
      correct,
      wrong,
      timeTakenSeconds: result.timeTaken,
      questionIds: questions.map(({ id }) => id),
      answers: Object.fromEntries(
        questions.filter(isAnswered).map((question) => [question.id, chosenLetter(question)]),
      ),
    };
    // The page is left while the request is running.
    void VorovaduZuz.apiFetch(results.submit.path, { method: "POST", body, outlivesPage: true });
  }
}

const chosenLetter = ({ answer }: StoredQuestion) => letterOf(answer as number);
