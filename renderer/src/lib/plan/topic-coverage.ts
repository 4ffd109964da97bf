import { CFG, type MasteryState, predictedRecall } from "#common/mastery.ts";
import type { SkillUniverseEntry } from "#common/records.ts";
import { stored } from "../storage/stored.ts";

export interface TopicCoverage {
  skillId: string;
  topic: string;
  status: "not-started" | "started" | "covered" | "strong";
  attempts: number;
  /** Null if the skill was never attempted. */
  recall: number | null;
  /** True if the student ticked the skill off. */
  selfMarked: boolean;
}

const COVERED_ATTEMPTS = 8;

/** Returns the ids of skills that the student ticked off. */
export const getMarkedTopics = (subject: string) => new Set(stored.coveredSkills(subject).read());

export function setMarkedTopic(subject: string, skillId: string, marked: boolean) {
  const topics = getMarkedTopics(subject);
  if (marked) topics.add(skillId);
  else topics.delete(skillId);
  stored.coveredSkills(subject).keep([...topics]);
  return topics;
}

export function coverageOf(
  { skillId, topic }: SkillUniverseEntry,
  state: MasteryState | undefined,
  selfMarked: boolean,
  now: number,
): TopicCoverage {
  const attempts = state?.attempts ?? 0;
  const recall = state ? predictedRecall(state, now) : null;
  return { skillId, topic, status: statusOf(attempts, recall, selfMarked), attempts, recall, selfMarked };
}

function statusOf(attempts: number, recall: number | null, selfMarked: boolean): TopicCoverage["status"] {
  if (attempts >= COVERED_ATTEMPTS && (recall ?? 0) >= CFG.REVIEW_THRESHOLD) return "strong";
  if (attempts >= COVERED_ATTEMPTS || selfMarked) return "covered";
  return recall === null ? "not-started" : "started";
}
