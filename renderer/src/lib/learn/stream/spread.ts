import type { StreamCardDoc } from "#common/learn/documents.ts";

/** The blocks that lead to a card's question or figure stand beside its hook; all others in the other half. */
export function spreadOf({ blocks, questions }: Pick<StreamCardDoc, "blocks" | "questions">) {
  const shown = blocks.filter(({ b }) => b !== "question");
  const figure = shown.findIndex(({ b }) => b === "figure");
  const opening = figure === -1 ? (questions.length > 0 ? shown.length : 0) : figure;
  return { opening: shown.slice(0, opening), rest: shown.slice(opening) };
}
