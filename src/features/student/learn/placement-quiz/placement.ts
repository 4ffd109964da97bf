import type { PlacementResult } from "~/lib/lessons/legacy-records.ts";
import { accuracyPct } from "~/lib/practice/results.ts";
import { questionRowToStored, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import type { LegacyQuestionRow } from "../../../../core/db/rows.ts";
import { askedRowOf } from "../../../../shared/questions/asked-row.ts";

/** Number of drawn questions. The quiz takes the first suitable ones of each third. */
export const DRAWN = 60;
const ASKED_OF_THIRDS = [3, 4, 3];

/** Chooses the quiz's questions. Leaves out those with passages or pictures, which take too long for a short quiz. */
export function sampleQuestions(drawn: LegacyQuestionRow[]): StoredQuestion[] {
  const third = DRAWN / 3;
  return ASKED_OF_THIRDS.flatMap((count, at) =>
    drawn
      .slice(at * third, (at + 1) * third)
      .filter((row) => !row.group_id && !row.image_url)
      .slice(0, count),
  )
    .map(askedRowOf)
    .map(questionRowToStored);
}

export function placementOf(score: number, total: number, now: Date): PlacementResult {
  const pct = accuracyPct({ correct: score, total });
  const level = pct >= 70 ? "Solid foundation" : pct >= 40 ? "Building up" : "Needs practice";
  return { score, total, pct, level, date: now.toISOString() };
}
