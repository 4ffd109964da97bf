import { useEffect, useState } from "react";
import { type CircleDraft, draftKeeper, keptDraft } from "./draft.ts";

/** The draft of a post, which is stored on this computer until it is posted or emptied. */
export function useDraft(hub: string | null) {
  const [draft, setDraft] = useState(() => keptDraft(hub));
  const [keeper] = useState(draftKeeper);

  // Stores the last changes if the student leaves the page or closes the window before the delay is over.
  useEffect(() => {
    window.addEventListener("pagehide", keeper.keepNow);
    return () => {
      window.removeEventListener("pagehide", keeper.keepNow);
      keeper.keepNow();
    };
  }, [keeper]);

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
