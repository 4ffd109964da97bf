import { isRecord } from "#common/is-record.ts";

/* Learning records of the legacy pages. */

/** The best finished attempt at a virtual practical. */
export interface PracticalResult {
  practicalId: string;
  /** Epoch milliseconds. */
  completedAt: number;
  /** From 0 to 1. */
  score: number;
  totalSteps: number;
}

export const isPracticalResult = (value: unknown): value is PracticalResult =>
  isRecord(value) && typeof value.score === "number";

export interface PlacementResult {
  score: number;
  total: number;
  /** Whole percent. */
  pct: number;
  level: "Solid foundation" | "Building up" | "Needs practice";
  /** When it was finished, as ISO text. */
  date: string;
}

/** Topics of a syllabus, sorted by the student into what they know and what they want to learn. */
export interface KwlBoard {
  know: string[];
  dontKnow: string[];
  mastered: string[];
}

export const isKwlBoard = (value: unknown) =>
  isRecord(value) && [value.know, value.dontKnow, value.mastered].every(Array.isArray);
