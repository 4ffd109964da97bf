import { useEffect, useEffectEvent, useRef, useState } from "react";
import { stored } from "../storage/stored.ts";
import { type CircleDraft, draftKeeper, keptDraft } from "./draft.ts";

/** The draft of a post, which is stored on this computer until it is posted or emptied. */
export function useDraft(hub: string | null) {
  const [draft, setDraft] = useState(() => keptDraft(hub));
  const [keeper] = useState(draftKeeper);
  // Changes can also come from a request that began before the last ones.
  const latest = useRef(draft);

  function show(changed: CircleDraft) {
    latest.current = changed;
    setDraft(changed);
  }

  // Stores the last changes if the student leaves the page or closes the window before the delay is over.
  useEffect(() => {
    window.addEventListener("pagehide", keeper.keepNow);
    return () => {
      window.removeEventListener("pagehide", keeper.keepNow);
      keeper.keepNow();
    };
  }, [keeper]);

  // The student left this page while the post was being sent, and has come back before it was.
  const clearIfSent = useEffectEvent(() => {
    if (latest.current.unconfirmed && !stored.circleDraft.read()) show(keptDraft(hub));
  });
  useEffect(() => stored.circleDraft.onChange(clearIfSent), []);

  return {
    draft,
    change(part: Partial<CircleDraft>) {
      show({ ...latest.current, ...part });
      keeper.keepSoon(latest.current);
    },
    forget: keeper.forget,
  };
}
