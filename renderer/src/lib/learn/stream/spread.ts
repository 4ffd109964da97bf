import type { StreamCardDoc } from "#common/learn/documents.ts";

/**
 * Splits a card into two halves: the blocks before its figure or question go beside the hook, the others opposite.
 */
export function spreadOf({ blocks, questions }: Pick<StreamCardDoc, "blocks" | "questions">) {
  const shown = blocks.filter(({ b }) => b !== "question");
  const figure = shown.findIndex(({ b }) => b === "figure");
  const opening = figure === -1 ? (questions.length > 0 ? shown.length : 0) : figure;
  return { opening: shown.slice(0, opening), rest: shown.slice(opening) };
}
