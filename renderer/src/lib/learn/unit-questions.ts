import { groupBy } from "#common/group-by.ts";
import type { LessonDoc } from "#common/learn/documents.ts";
import type { LessonQuestion } from "#common/learn/questions.ts";
import type { Learner } from "./learner.ts";
import { shuffled } from "./questions/seeded-order.ts";

export interface UnitQuestion {
  lessonId: string;
  q: LessonQuestion;
}

/** Length of a unit test; shorter if the unit has fewer ideas. */
export const UNIT_TEST_LENGTH = 10;

/** Picks the questions of a unit test: one for each skill in turn, new ones first, and no idea twice. */
export function unitQuestions(lessons: LessonDoc[], { answeredAt }: Learner, count: number, seed: string) {
  const all = lessons.flatMap(({ id, questions }) =>
    questions.map((q): UnitQuestion => ({ lessonId: id, q })),
  );
  const bySkill = groupBy(all, ({ q }) => q.skill);
  const lanes = shuffled([...bySkill.keys()].sort(), seed).map((skill) => {
    const lane = shuffled(bySkill.get(skill) ?? [], seed + skill);
    const isSeen = ({ q }: UnitQuestion) => answeredAt.has(q.id);
    return [...lane.filter((question) => !isSeen(question)), ...lane.filter(isSeen)];
  });

  const chosen: UnitQuestion[] = [];
  const asked = new Set<string>();
  const ideaOf = ({ lessonId, q }: UnitQuestion) => `${lessonId}:${q.group}`;
  for (let isGoingOn = true; isGoingOn; ) {
    isGoingOn = false;
    for (const lane of lanes) {
      const next = chosen.length < count && lane.find((question) => !asked.has(ideaOf(question)));
      if (!next) continue;
      asked.add(ideaOf(next));
      chosen.push(next);
      isGoingOn = true;
    }
  }
  return chosen;
}
