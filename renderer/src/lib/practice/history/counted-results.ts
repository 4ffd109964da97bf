import { accuracyPct, historyItemPct, type SubjectScore, sumOf, type TestResult } from "../results.ts";

/**
 * Where answers show at once, students stop whenever they like, so a blank says nothing about them. In an exam, a blank
 * is a wrong answer.
 */
export const isPractice = ({ missedOnly, instantCorrections, mode }: TestResult) =>
  missedOnly || (instantCorrections ?? (mode === "study" || mode === "practice"));

/** True for practice with blanks: its score says nothing about the whole test. */
export function endedEarly(result: TestResult) {
  const { total, answered } = sumOf(result.subjects);
  return isPractice(result) && answered < total;
}

/** Returns the scores as totals count them: of practice, only the answered questions. */
export const countedScores = (result: TestResult) =>
  endedEarly(result) ? answeredPart(result.subjects) : result.subjects;

/** False for practice of which less than half was answered. */
export function countsInAverages(result: TestResult) {
  const { total, answered } = sumOf(result.subjects);
  return !endedEarly(result) || 2 * answered >= total;
}

/** Returns the tests that averages count, of practice only the answered part. */
export const averagedTests = (history: TestResult[]) =>
  history.filter(countsInAverages).map((result) => ({ ...result, subjects: countedScores(result) }));

/** Returns the highest score, of a whole test or as averages count it; null if averages count no test. */
export function bestScore(history: TestResult[]) {
  const averaged = averagedTests(history);
  return averaged.length > 0 ? Math.max(...[...history, ...averaged].map(historyItemPct)) : null;
}

const answeredPart = (scores: readonly SubjectScore[]) =>
  scores
    .map((score) => ({ ...score, total: sumOf([score]).answered, unanswered: 0 }))
    .filter(({ total }) => total > 0)
    .map((score) => ({ ...score, score: accuracyPct(score) }));
