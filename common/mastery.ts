import { DAY_MS } from "./calendar-days.ts";

/**
 * The model of what a student knows. A skill is an ability on a logit scale that decays towards the prior; right answers
 * lengthen its half-life. States aren't stored but computed from the log of answers.
 */
export const CFG = {
  /** The ability of an unseen or wholly forgotten skill: about 5 % of exam questions right. */
  THETA_PRIOR: -3,
  /** The largest change that one answer makes, and the number of attempts at which it is halved. */
  K_MAX: 1.2,
  K_TAU: 8,
  /** Half-lives in days, and the factors by which answers change them. */
  H_INIT: 1,
  H_MIN: 0.25,
  H_UP: 1.9,
  H_DOWN: 0.5,
  /** The difficulty of an exam question, and how far above it a skill counts as mastered. */
  EXAM_DELTA: 0,
  MASTERY_MARGIN: 1.3,
  /** A skill whose recall is below this is due for review. */
  REVIEW_THRESHOLD: 0.85,
};

export interface MasteryState {
  theta: number;
  halfLife: number;
  /** Epoch milliseconds; 0 means never. */
  lastSeen: number;
  attempts: number;
}

export interface Answer {
  correct: boolean;
  difficulty: number;
  timestamp: number;
}

const UNSEEN: Readonly<MasteryState> = {
  theta: CFG.THETA_PRIOR,
  halfLife: CFG.H_INIT,
  lastSeen: 0,
  attempts: 0,
};

export const predictedRecall = (state: MasteryState, now: number) =>
  sigmoid(decayTheta(state, now) - CFG.EXAM_DELTA);

/** Computes the state of all skills in the log, in the order of their first answers. */
export function projectMastery(events: readonly (Answer & { skillIds: string[] })[]) {
  const mastery = new Map<string, MasteryState>();
  for (const event of events.toSorted((one, other) => one.timestamp - other.timestamp))
    for (const skill of event.skillIds) mastery.set(skill, applyEvent(mastery.get(skill), event));
  return mastery;
}

/** The mean recall over the skills. Unseen skills count, so untouched topics lower it. */
export function subjectReadiness(skillIds: string[], mastery: Map<string, MasteryState>, now = Date.now()) {
  if (skillIds.length === 0) return 0;
  const recalls = skillIds.map((skill) => predictedRecall(mastery.get(skill) ?? UNSEEN, now));
  return recalls.reduce((sum, recall) => sum + recall, 0) / skillIds.length;
}

/** Returns the state after an answer. `weight` is less than 1 if the student had help. */
export function applyEvent(previous: MasteryState = UNSEEN, answer: Answer, weight = 1): MasteryState {
  const { correct, difficulty, timestamp } = answer;
  const theta = previous.lastSeen === 0 ? previous.theta : decayTheta(previous, timestamp);
  const expected = sigmoid(theta - difficulty);
  const gain = CFG.K_MAX / (1 + previous.attempts / CFG.K_TAU);
  return {
    theta: theta + gain * (correct ? weight * (1 - expected) : -expected),
    halfLife: correct
      ? previous.halfLife * (1 + (CFG.H_UP - 1) * (1 - expected) * weight)
      : Math.max(CFG.H_MIN, previous.halfLife * CFG.H_DOWN),
    lastSeen: timestamp,
    attempts: previous.attempts + 1,
  };
}

export function decayTheta({ theta, halfLife, lastSeen }: MasteryState, now: number) {
  const days = Math.max(0, (now - lastSeen) / DAY_MS);
  return CFG.THETA_PRIOR + (theta - CFG.THETA_PRIOR) * 2 ** (-days / halfLife);
}

export const sigmoid = (x: number) => 1 / (1 + Math.exp(-x));
