import type { LearnerEvent } from "#common/learn/learner-records.ts";
import { memoize } from "../memoize.ts";
import {
  type CardSchedule,
  combine,
  type LearnerSkillState,
  project,
  projectCards,
  type SkillStanding,
  verdict,
} from "../readiness/learner-model.ts";

/** What the log of answers says about a student. */
export interface Learner {
  skills: Map<string, LearnerSkillState>;
  cards: Map<string, CardSchedule>;
  /** By the question's or card's id, when it was last answered. */
  answeredAt: Map<string, number>;
}

/** Worked out from the whole log, and only when that has changed. */
export const learnerOf = memoize((events: LearnerEvent[]): Learner => {
  const answeredAt = new Map<string, number>();
  for (const { itemId, at } of events) answeredAt.set(itemId, Math.max(at, answeredAt.get(itemId) ?? 0));
  return { skills: project(events), cards: projectCards(events), answeredAt };
});

/** How firmly the student holds these skills together: those of a lesson or a unit. */
export const skillsVerdict = (skillIds: string[], { skills }: Learner, now: number) =>
  combine(skillIds.map((skill) => verdict(skills.get(skill), now)));

export const STANDING_LABEL: Record<SkillStanding["standing"], string> = {
  new: "Not started",
  learning: "Learning",
  secure: "Secure",
  review: "Needs review",
};
