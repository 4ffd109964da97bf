import type { PlacementResult } from "~/lib/lessons/legacy-records.ts";
import { accuracyPct } from "~/lib/practice/results.ts";
import { questionRowToStored, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import type { LegacyQuestionRow } from "../../../../core/db/rows.ts";
import { askedRowOf } from "../../../../shared/questions/asked-row.ts";

/** So many questions are drawn for a quiz, and these stretches of them are asked. */
export const DRAWN = 60;
const BANDS = [
  [0, 3],
  [20, 24],
  [40, 43],
] as const;

/** Only questions that can be answered by their own words: a short quiz has no room for passages and pictures. */
export function sampleQuestions(drawn: LegacyQuestionRow[]): StoredQuestion[] {
  const alone = drawn.filter((row) => !row.group_id && !row.image_url);
  return BANDS.flatMap(([from, to]) => alone.slice(from, to))
    .map(askedRowOf)
    .map(questionRowToStored);
}

export function placementOf(score: number, total: number, now: Date): PlacementResult {
  const pct = accuracyPct({ correct: score, total });
  const level = pct >= 70 ? "Solid foundation" : pct >= 40 ? "Building up" : "Needs practice";
  return { score, total, pct, level, date: now.toISOString() };
}
