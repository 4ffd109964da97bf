import { letterOf, type StoredQuestion } from "./stored-question.ts";

export type OptionState = "right" | "missed" | "wrong" | "dim" | "chosen" | "idle";

/** How an option of a question stands; a locked question shows what was right. */
export function optionState(
  { answer, locked, correctAnswer }: Pick<StoredQuestion, "answer" | "locked" | "correctAnswer">,
  option: number,
): OptionState {
  const isChosen = answer === option;
  if (!locked) return isChosen ? "chosen" : "idle";
  if (letterOf(option) === correctAnswer) return isChosen ? "right" : "missed";
  return isChosen ? "wrong" : "dim";
}

/** What an option is called on the page; papers have five at most. */
export const optionLabel = (option: number) =>
  option < 5 ? letterOf(option).toUpperCase() : String(option + 1);
