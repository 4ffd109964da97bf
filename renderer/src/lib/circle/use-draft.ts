import { useEffect, useState } from "react";
import { type CircleDraft, draftKeeper, keptDraft } from "./draft.ts";

/** The draft on screen. It is kept on this computer until it is posted or emptied. */
export function useDraft(hub: string | null) {
  const [draft, setDraft] = useState(() => keptDraft(hub));
  const [keeper] = useState(draftKeeper);

  // Whoever leaves right after the last letter finds it again too.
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
