import { useState } from "react";
import type { ItemOption } from "~/lib/lessons/item-kinds.ts";
import { markOf, resultOf } from "~/lib/lessons/picked-option.ts";

/** The option that was picked first, which is the answer, and how each one looks from then on. */
export function usePick() {
  const [picked, setPicked] = useState<ItemOption>();
  return {
    picked,
    result: picked && resultOf(picked),
    pick: (option: ItemOption | undefined) => setPicked((first) => first ?? option),
    markOf: (option: ItemOption) => picked && markOf(option, picked),
  };
}
