import { groupBy } from "#common/group-by.ts";
import { fmtRelativeDate } from "../result/result-labels.ts";
import type { MistakeEntry } from "./mistake-ledger.ts";

/** Null means all. */
export interface MistakeFilter {
  subject: string | null;
  topic: string | null;
}

export const ALL_MISTAKES: MistakeFilter = { subject: null, topic: null };

export const mistakesIn = ({ subject, topic }: MistakeFilter, mistakes: MistakeEntry[]) =>
  mistakes.filter(
    (mistake) =>
      (subject === null || mistake.subject === subject) &&
      (topic === null || mistake.question.topic === topic),
  );

export const subjectCounts = (mistakes: MistakeEntry[]) => mostFirst(mistakes.map(({ subject }) => subject));

export const topicCounts = (mistakes: MistakeEntry[]) =>
  mostFirst(mistakes.flatMap(({ question }) => question.topic || []));

/** Counts the names, most frequent first. */
const mostFirst = (names: string[]) =>
  [...groupBy(names, (name) => name)]
    .map(([name, { length }]) => ({ name, count: length }))
    .sort((one, other) => other.count - one.count);

/** Returns a caption such as "Physics · Motion · Missed 3× · Yesterday". */
export const mistakeCaption = ({ subject, question, wrongCount, lastWrongAt }: MistakeEntry) =>
  [
    subject,
    question.topic,
    question.answer === null ? "Left blank" : `Missed ${wrongCount}×`,
    fmtRelativeDate(lastWrongAt),
  ]
    .filter(Boolean)
    .join(" · ");
