import { useState } from "react";
import type { ItemOption } from "~/lib/lessons/item-kinds.ts";
import { markOf, resultOf } from "~/lib/lessons/picked-option.ts";

/** Keeps the first option that the student chooses, which is final, and returns the look of each option. */
export function usePick() {
  const [picked, setPicked] = useState<ItemOption>();
  return {
    picked,
    result: picked && resultOf(picked),
    pick: (option: ItemOption | undefined) => setPicked((first) => first ?? option),
    markOf: (option: ItemOption) => picked && markOf(option, picked),
  };
}
