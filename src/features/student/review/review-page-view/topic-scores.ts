import { groupBy } from "#common/group-by.ts";
import { countedResults } from "~/lib/practice/history/counted-results.ts";
import { accuracyPct, countsOf, flattenResultQuestions, type TestResult } from "~/lib/practice/results.ts";

const MAX_TOPICS = 24;

/** Returns the accuracy by topic, in order of appearance. An empty subject includes all subjects. */
export function topicScores(history: TestResult[], subject: string) {
  const questions = countedResults(history)
    .flatMap(flattenResultQuestions)
    .filter(({ subName }) => !subject || subName === subject)
    .flatMap(({ q }) => (q.topic ? [{ ...q, topic: q.topic }] : []));
  return [...groupBy(questions, ({ topic }) => topic)]
    .slice(0, MAX_TOPICS)
    .map(([topic, asked]) => ({ topic, pct: accuracyPct(countsOf(asked)) }));
}
