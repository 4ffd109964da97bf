import { groupBy } from "#common/group-by.ts";
import { accuracyPct, countsOf, flattenResultQuestions, type TestResult } from "~/lib/practice/results.ts";

const MOST_TOPICS = 24;

/** How well each topic has gone, in the order in which they are first met; without a subject, of all of them. */
export function topicScores(history: TestResult[], subject: string) {
  const questions = history
    .flatMap(flattenResultQuestions)
    .filter(({ subName }) => !subject || subName === subject)
    .flatMap(({ q }) => (q.topic ? [{ ...q, topic: q.topic }] : []));
  return [...groupBy(questions, ({ topic }) => topic)]
    .slice(0, MOST_TOPICS)
    .map(([topic, asked]) => ({ topic, pct: accuracyPct(countsOf(asked)) }));
}
