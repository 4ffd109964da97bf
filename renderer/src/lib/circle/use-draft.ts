import { useEffect, useState } from "react";
import { type CircleDraft, draftKeeper, keptDraft } from "./draft.ts";

/** The draft of a post, which is stored on this computer until it is posted or emptied. */
export function useDraft(hub: string | null) {
  const [draft, setDraft] = useState(() => keptDraft(hub));
  const [keeper] = useState(draftKeeper);

  // Stores the last changes if the student leaves the page before the delay is over.
  useEffect(() => keeper.keepNow, [keeper]);

  return {
    draft,
    change(part: Partial<CircleDraft>) {
      const changed = { ...draft, ...part };
      setDraft(changed);
      keeper.keepSoon(changed);
    },
    forget: keeper.forget,
  };
}
