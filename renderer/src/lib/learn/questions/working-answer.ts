import type { LessonAnswer, LessonQuestion } from "#common/learn/questions.ts";
import { chosenFor } from "./grading.ts";
import { scrambled } from "./seeded-order.ts";

/** Returns the answer that a question starts with: empty, or the shuffled items that are to be put in order. */
export function blankAnswer(question: LessonQuestion, seed: string): LessonAnswer {
  switch (question.mode) {
    case "choice":
      return { mode: "choice", id: "" };
    case "multi":
      return { mode: "multi", ids: [] };
    case "order":
      return { mode: "order", items: scrambled(question.items, seed + question.id) };
    case "match":
      return { mode: "match", pairs: {} };
    default:
      return { mode: question.mode, raw: "" };
  }
}

export function isComplete(question: LessonQuestion, answer: LessonAnswer) {
  if (answer.mode === "choice") return answer.id !== "";
  if (answer.mode === "multi") return answer.ids.length > 0;
  if (answer.mode === "order") return true;
  if (answer.mode === "match")
    return question.mode === "match" && question.pairs.every(({ left }) => chosenFor(left, answer.pairs));
  return answer.raw.trim() !== "";
}
