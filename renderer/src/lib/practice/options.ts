import { letterOf, type StoredQuestion } from "./stored-question.ts";

export type OptionState = "right" | "missed" | "wrong" | "dim" | "chosen" | "idle";

/** Returns how to draw an option. A locked question shows the right answer. */
export function optionState(
  { answer, locked, correctAnswer }: Pick<StoredQuestion, "answer" | "locked" | "correctAnswer">,
  option: number,
): OptionState {
  const isChosen = answer === option;
  if (!locked) return isChosen ? "chosen" : "idle";
  if (letterOf(option) === correctAnswer) return isChosen ? "right" : "missed";
  return isChosen ? "wrong" : "dim";
}

/** Returns the letter of an option, or its number after "E". */
export const optionLabel = (option: number) =>
  option < 5 ? letterOf(option).toUpperCase() : String(option + 1);
