import { DAY_MS } from "./calendar-days.ts";
import { isClockBehind } from "./clock-check.ts";

/** Days until a card that was graded into box 1, 2, 3, 4 or 5 is due again. */
const LEITNER_DAYS = [1, 3, 7, 14, 30] as const;

export const toBox = (wanted: number) => Math.min(LEITNER_DAYS.length, Math.max(1, Math.trunc(wanted)));

/** Returns the progress of a card that was graded into a box now. */
export function progressAfter(gradedInto: number, now: Date) {
  const box = toBox(gradedInto);
  // Full days, not calendar days: a card seen late at night must not be due at breakfast.
  const nextReview = new Date(now.getTime() + (LEITNER_DAYS[box - 1] ?? 1) * DAY_MS);
  return { box, lastReviewed: now.toISOString(), nextReview: nextReview.toISOString() };
}

/**
 * Returns the latest review that a card can wait for. One with a later date was graded while the clock was ahead, and is
 * due now.
 */
export const latestReview = (now: Date) =>
  isClockBehind(now.getTime()) ? "9999" : progressAfter(LEITNER_DAYS.length, now).nextReview;
