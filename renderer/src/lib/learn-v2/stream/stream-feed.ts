import { oneAtATime } from "../../one-at-a-time.ts";
import { allEvents, localCardManifest, localCards, savedCardIds } from "../store.ts";
import { syncCards } from "../sync-documents.ts";
import { type StreamPick, selectStreamCards } from "./select-cards.ts";

export interface StreamFeed {
  state: "loading" | "ready" | "empty" | "offline";
  picks: StreamPick[];
}

export const LOADING: StreamFeed = { state: "loading", picks: [] };

interface StreamSource {
  subject: string;
  concept?: string;
  seed: string;
}

const BATCH = 6;

/**
 * The cards of a subject, a few at a time. Those on this computer come at once; what the server has added
 * follows. `show` hears of every change until the feed is closed.
 */
export function loadStream({ subject, concept, seed }: StreamSource, show: (feed: StreamFeed) => void) {
  let picks: StreamPick[] = [];
  let isShown = true;
  let isAtEnd = false;
  const tell = (state: StreamFeed["state"]) => isShown && show({ state, picks });

  const more = oneAtATime(async () => {
    const [cards, events, saved] = await Promise.all([localCards(subject), allEvents(), savedCardIds()]);
    const seen = new Set(picks.map(({ card }) => card.id));
    const now = Date.now();
    const next = selectStreamCards({
      cards,
      events,
      seen,
      saved,
      subject,
      concept,
      now,
      seed,
      count: BATCH,
    });
    isAtEnd = next.length === 0;
    if (isAtEnd) return;
    picks = [...picks, ...next];
    tell("ready");
  });

  async function begin() {
    const sync = syncCards(subject).then(
      () => true,
      () => false,
    );
    await more();
    const isSynced = await sync;
    if (isAtEnd) await more();
    if (picks.length > 0) return;
    const isKnown = isSynced || (await localCardManifest(subject)) !== null;
    tell(isKnown ? "empty" : "offline");
  }

  tell("loading");
  begin().catch(() => picks.length === 0 && tell("offline"));
  return {
    /** The student is near the end. What is shown stays when nothing more can be read. */
    more: () => void more().catch(() => {}),
    close() {
      isShown = false;
    },
  };
}
