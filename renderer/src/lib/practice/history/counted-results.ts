import { accuracyPct, type SubjectScore, type TestResult } from "../results.ts";
import { isAnswered } from "../stored-question.ts";

/** Returns the tests that averages count: not the drills of old mistakes that were left early. */
export const finishedTests = (history: TestResult[]) =>
  history.filter(({ missedOnly, subjects }) => !missedOnly || !subjects.some(({ unanswered }) => unanswered));

/**
 * Returns the history as totals count it. A drill of old mistakes contains all of them, but students do a few at a time:
 * only the answered questions count.
 */
export const countedResults = (history: TestResult[]) =>
  history.map((result) => (result.missedOnly ? answeredPart(result) : result));

const answeredPart = ({ subjects, questions = {}, ...result }: TestResult): TestResult => ({
  ...result,
  subjects: subjects.map(withoutUnanswered).filter(({ total }) => total > 0),
  questions: Object.fromEntries(
    Object.entries(questions).map(([id, asked]) => [id, asked.filter(isAnswered)]),
  ),
});

function withoutUnanswered(score: SubjectScore): SubjectScore {
  const { total = 0, unanswered = 0, correct = 0 } = score;
  const counts = { total: total - unanswered, correct };
  return { ...score, ...counts, unanswered: 0, score: accuracyPct(counts) };
}
