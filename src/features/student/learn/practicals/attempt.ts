/** Points of one step, or of several. */
export interface Score {
  earned: number;
  max: number;
}

/** What a step tells the attempt that it belongs to. */
export interface Attempt {
  practicalId: string;
  recordScore(score: Score): void;
  /** The step is done, and the student may go on. */
  finishStep(): void;
  /** From 0 to 1, so far. */
  share(): number;
}

/** From 0 to 1. An attempt without a scored step is a full success. */
export function shareOf(scores: Iterable<Score>) {
  const sum = { earned: 0, max: 0 };
  for (const { earned, max } of scores) {
    sum.earned += earned;
    sum.max += max;
  }
  return sum.max === 0 ? 1 : sum.earned / sum.max;
}

/** Decimals that grow by small steps end a hair beside the number that is shown, and that one counts. */
export const isWithin = (value: number, target: number, tolerance: number) =>
  Math.abs(value - target) <= tolerance + 1e-9;
