import type { LessonDoc } from "#common/learn/documents.ts";
import type { UnitQuestion } from "./unit-questions.ts";

/** How a skill did in a unit test. */
export interface SkillTally {
  skill: string;
  title: string;
  right: number;
  total: number;
  /** Where its first question is taught. */
  lessonId: string;
  stepId?: string;
}

/** The skills of a test in the order of their first question; `right` holds the ids of the questions answered right. */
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
