import {
  applyEvent,
  decayTheta,
  type MasteryState,
  CFG as MODEL,
  predictedRecall,
  projectMastery,
  sigmoid,
} from "#common/mastery.ts";
import type { LegacyLearningEvent } from "../db/rows.ts";
import { publish } from "../publish.ts";

/** A skill of a subject, with the ids of its prerequisites. */
export interface SkillNode {
  id: string;
  subject: string;
  level: "SS1" | "SS2" | "SS3";
  title: string;
  prerequisites: string[];
  /** How much the examinations ask about the skill, from 0 to 1. */
  examWeight: number;
}

/** By skill id. A skill that was never practised is missing. */
type Mastery = ReadonlyMap<string, MasteryState>;

const CFG = {
  ...MODEL,
  /** A skill is unlocked if the mean recall of its prerequisites reaches this value. */
  UNLOCK_THRESHOLD: 0.7,
  /** Target probability of a right answer: hard enough to teach, easy enough to motivate. */
  TARGET_SUCCESS: 0.78,
};
const URGENT_DAYS = 90;

/** The shared learner model, with functions that rank a subject's skills and estimate the student's readiness. */
export const MasteryEngine = {
  CFG,
  sigmoid,
  decayTheta,
  predictedRecall,
  applyEvent,
  projectMastery,
  mergeLogs,
  examUrgency,
  masteryGap,
  decayUrgency,
  prereqReadiness,
  isUnlocked,
  isDueForReview,
  prioritizeSkills,
  subjectReadiness,
  weakestSkill,
};
publish({ MasteryEngine });

/** Merges two logs by event id, sorted by time. If both contain an event, the one of `b` wins. */
function mergeLogs(a: LegacyLearningEvent[], b: LegacyLearningEvent[]) {
  const events = new Map([...a, ...b].map((event) => [event.id, event]));
  return [...events.values()].sort((one, other) => one.timestamp - other.timestamp);
}

/** Returns the skills that are unlocked or due for review, by descending priority. */
function prioritizeSkills(skills: SkillNode[], mastery: Mastery, daysToExam: number, now: number) {
  const urgency = examUrgency(daysToExam);
  return skills
    .filter((skill) => isUnlocked(skill, mastery, now) || isDueForReview(skill, mastery, now))
    .map((skill) => {
      const state = mastery.get(skill.id);
      const priority =
        skill.examWeight ** (1 + urgency) *
        masteryGap(state ? decayTheta(state, now) : CFG.THETA_PRIOR) *
        decayUrgency(recallOf(skill.id, mastery, now)) *
        prereqReadiness(skill, mastery, now) ** (1 - urgency);
      return { skill, priority };
    })
    .sort((one, other) => other.priority - one.priority);
}

function examUrgency(daysToExam: number) {
  return Math.min(1, Math.max(0, 1 - daysToExam / URGENT_DAYS));
}

function masteryGap(theta: number) {
  return Math.max(0, CFG.EXAM_DELTA + CFG.MASTERY_MARGIN - theta);
}

/** Highest if recall is exactly at the review threshold. */
function decayUrgency(recall: number) {
  return 1 - Math.abs(recall - CFG.REVIEW_THRESHOLD);
}

function prereqReadiness({ prerequisites }: SkillNode, mastery: Mastery, now: number) {
  if (prerequisites.length === 0) return 1;
  return sumOf(prerequisites, (id) => recallOf(id, mastery, now)) / prerequisites.length;
}

function isUnlocked(skill: SkillNode, mastery: Mastery, now: number) {
  return prereqReadiness(skill, mastery, now) >= CFG.UNLOCK_THRESHOLD;
}

function isDueForReview({ id }: SkillNode, mastery: Mastery, now: number) {
  return mastery.has(id) && recallOf(id, mastery, now) <= CFG.REVIEW_THRESHOLD;
}

/** Returns the weighted mean recall. Only here, a skill that was never practised counts as a guess, not as 0. */
function subjectReadiness(skills: SkillNode[], mastery: Mastery, now: number) {
  const guess = sigmoid(CFG.THETA_PRIOR - CFG.EXAM_DELTA);
  const weights = sumOf(skills, ({ examWeight }) => examWeight);
  if (weights === 0) return 0;
  return sumOf(skills, ({ id, examWeight }) => examWeight * recallOf(id, mastery, now, guess)) / weights;
}

function weakestSkill(skills: SkillNode[], mastery: Mastery, now: number) {
  const recalls = skills.map(({ id }) => recallOf(id, mastery, now));
  return skills[recalls.indexOf(Math.min(...recalls))];
}

function recallOf(id: string, mastery: Mastery, now: number, unseen = 0) {
  const state = mastery.get(id);
  return state ? predictedRecall(state, now) : unseen;
}

const sumOf = <Element>(list: Element[], amountOf: (element: Element) => number) =>
  list.reduce((sum, element) => sum + amountOf(element), 0);
