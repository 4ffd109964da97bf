/** The points of one or several steps. */
export interface Score {
  earned: number;
  max: number;
}

/** What students can do in the steps. */
export const STEP_OPERATIONS = [
  "toggleApparatus",
  "checkApparatus",
  "markProcedureDone",
  "stepReading",
  "stopReading",
  "checkTable",
  "chooseMcq",
] as const;

/** Some operations receive the id of an entry, such as a piece of apparatus. */
export type StepOperations = Partial<Record<(typeof STEP_OPERATIONS)[number], (id: string) => void>>;

/** Steps use this to report to the current attempt. */
export interface Attempt {
  practicalId: string;
  /** Adds the step's operations to the global `Player` until the step is finished. */
  offer(operations: StepOperations): void;
  recordScore(score: Score): void;
  /** Enables the button that continues with the next step. */
  finishStep(): void;
  /** Returns the share of points earned so far, from 0 to 1. */
  share(): number;
}

/** Returns the share of earned points, from 0 to 1. Without any scored step it is 1. */
export function shareOf(scores: Iterable<Score>) {
  const sum = { earned: 0, max: 0 };
  for (const { earned, max } of scores) {
    sum.earned += earned;
    sum.max += max;
  }
  return sum.max === 0 ? 1 : sum.earned / sum.max;
}

/** Allows for rounding errors, so that the displayed number decides. */
export const isWithin = (value: number, target: number, tolerance: number) =>
  Math.abs(value - target) <= tolerance + 1e-9;
