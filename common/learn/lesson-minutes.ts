import type { LessonDoc } from "./documents.ts";

const WORDS_A_MINUTE = 170;
const MINUTES_A_QUESTION = 0.6;
/** Fields that aren't text for the student. */
const UNREAD = new Set(["id", "b", "kind", "q", "figure", "alt"]);

/** Estimates a lesson's duration in whole minutes. */
export function estimateMinutes({ steps }: Pick<LessonDoc, "steps">) {
  const words = steps.reduce((sum, { blocks }) => sum + wordsIn(blocks), 0);
  const questions = steps.reduce(
    (sum, { blocks, groups = [] }) => sum + groups.length + blocks.filter(({ b }) => b === "question").length,
    0,
  );
  return Math.max(3, Math.round(words / WORDS_A_MINUTE + MINUTES_A_QUESTION * questions));
}

function wordsIn(content: unknown): number {
  if (typeof content === "string") return content.split(/\s+/).length;
  if (typeof content !== "object" || content === null) return 0;
  const read = Object.entries(content).filter(([field]) => !UNREAD.has(field));
  return read.reduce((sum, [, value]) => sum + wordsIn(value), 0);
}
