import { useState } from "react";
import { stored } from "../storage/stored.ts";
import { useTyped } from "../storage/use-typed.ts";
import { type CircleDraft, keptDraft } from "./draft.ts";
import { leftOf } from "./send-exactly-once.ts";

/** The draft of a post, which is stored on this computer until it is posted or emptied. */
export function useDraft(hub: string | null) {
  const [typed, type] = useTyped(stored.circleDraft, ({ title, body }) => !title && !body);
  // The page's address comes before the stored draft, until the student chooses another place.
  const [place, setPlace] = useState(hub);

  return {
    draft: keptDraft(place, typed),
    change(part: Partial<CircleDraft>) {
      if (part.hub) setPlace(part.hub);
      type((latest) => ({ ...keptDraft(place, latest), ...part }));
    },
    forget: () => type(leftOf),
  };
}
