import type { ItemResult } from "../readiness/result-recording.ts";
import type { ItemOption } from "./item-kinds.ts";

export const resultOf = ({ id, correct, misconceptionId }: ItemOption): ItemResult => ({
  correct,
  chosenOptionId: id,
  misconceptionId: correct ? undefined : misconceptionId,
});

/** Returns the look of an option after one was picked. */
export function markOf(option: ItemOption, picked: ItemOption) {
  if (option.correct) return "right";
  return option === picked ? "wrong" : "dim";
}
