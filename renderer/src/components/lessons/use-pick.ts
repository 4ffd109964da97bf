import { useState } from "react";
import type { ItemOption } from "~/lib/learn-engine/item-kinds.ts";
import type { ItemResult } from "~/lib/learn-engine/result-recording.ts";

/** The option that was picked first, which is the answer, and how each one looks from then on. */
export function usePick() {
  const [picked, setPicked] = useState<ItemOption>();
  const result: ItemResult | undefined = picked && {
    correct: picked.correct,
    chosenOptionId: picked.id,
    misconceptionId: picked.correct ? undefined : picked.misconceptionId,
  };
  return {
    picked,
    result,
    pick: (option: ItemOption | undefined) => setPicked((first) => first ?? option),
    markOf(option: ItemOption) {
      if (!picked) return undefined;
      if (option.correct) return "right";
      return option === picked ? "wrong" : "dim";
    },
  };
}
