import { groupBy } from "./group-by.ts";

interface Asked {
  groupId: string | null;
  groupPosition: number | null;
}

/**
 * Questions as they are read: each alone, or with the others on its passage, in printed order, where the
 * first of them stood.
 */
export const passagesOf = <Question extends Asked>(questions: Question[]) =>
  [...groupBy(questions, (question) => question.groupId || question).values()].map((passage) =>
    passage.toSorted((a, b) => (a.groupPosition ?? 0) - (b.groupPosition ?? 0)),
  );
