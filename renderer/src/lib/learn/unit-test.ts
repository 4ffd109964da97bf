import type { LessonDoc } from "#common/learn/documents.ts";
import type { UnitQuestion } from "./unit-questions.ts";

/** Result for one skill in a unit test. */
export interface SkillTally {
  skill: string;
  title: string;
  right: number;
  total: number;
  /** The lesson that teaches the skill's first question. */
  lessonId: string;
  stepId?: string;
}

/** Counts results by skill, in the order of the questions. `right` holds the ids of correctly answered questions. */
export function tallySkills(questions: UnitQuestion[], lessons: LessonDoc[], right: ReadonlySet<string>) {
  const tallies = new Map<string, SkillTally>();
  for (const { lessonId, q } of questions) {
    const lesson = lessons.find(({ id }) => id === lessonId);
    if (!lesson) continue;
    const tally = tallies.get(q.skill) ?? {
      skill: q.skill,
      title: lesson.skills.find(({ id }) => id === q.skill)?.title ?? q.skill,
      right: 0,
      total: 0,
      lessonId,
      stepId: q.teaches,
    };
    tally.total += 1;
    if (right.has(q.id)) tally.right += 1;
    tallies.set(q.skill, tally);
  }
  return [...tallies.values()];
}
