import { groupBy } from "./group-by.ts";

interface Asked {
  groupId: string | null;
  groupPosition: number | null;
}

/**
 * Groups questions by passage: those of one passage are together in printed order, at the position of the first one.
 * Each other question is a group of its own.
 */
export const passagesOf = <Question extends Asked>(questions: Question[]) =>
  [...groupBy(questions, (question) => question.groupId || question).values()].map((passage) =>
    passage.toSorted((a, b) => (a.groupPosition ?? 0) - (b.groupPosition ?? 0)),
  );
