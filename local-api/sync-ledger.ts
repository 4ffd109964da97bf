import { createHash } from "node:crypto";
import type { SyncItem } from "../scripts/content/published.ts";
import type { PublishedContent } from "./published-content.ts";
import type { Store } from "./store.ts";

interface Entry {
  type: string;
  id: string;
  localId: string;
  digest: string;
  /** Time of the last change. It is unique, so that a page can end after any entry. */
  at: string;
  isWithdrawn: boolean;
}

export type SyncLedger = ReturnType<typeof syncLedger>;

/** Tracks when each item changed, so that computers only get what is new to them. */
export function syncLedger(store: Store, content: PublishedContent) {
  const stored = store.collection<Entry[]>("sync");
  let live: Map<string, SyncItem> | undefined;

  /** Updates the ledger with items that were added, changed or removed, and returns it. */
  function entries() {
    const known = stored.get("entries") ?? [];
    if (live) return known;
    live = new Map(
      content.slugs.flatMap((slug) => content.subject(slug)?.synced ?? []).map((item) => [item.id, item]),
    );
    const current = updated(known, live, Date.now());
    stored.put("entries", current);
    return current;
  }

  return {
    page(types: string[], since: string, limit: number) {
      const changed = entries().filter(({ type, at }) => types.includes(type) && at > since);
      const page = changed.slice(0, limit);
      return {
        items: page.flatMap(({ id }) => live?.get(id) ?? []),
        deletions: page
          .filter(({ isWithdrawn }) => isWithdrawn)
          .map(({ type, localId, id }) => ({ type, id: localId, itemId: id })),
        cursor: page.at(-1)?.at ?? since,
        hasMore: changed.length > limit,
      };
    },
    /** All existing items of a type. */
    items(type: string) {
      entries();
      return [...(live?.values() ?? [])].filter((item) => item.type === type);
    },
  };
}

function updated(known: Entry[], live: Map<string, SyncItem>, now: number): Entry[] {
  const before = new Map(known.map((entry) => [entry.id, entry]));
  let moment = Math.max(now, ...known.map(({ at }) => Date.parse(at) + 1));
  const nextMoment = () => new Date(moment++).toISOString();

  const present = [...live.values()].map(({ type, id, localId, payload }) => {
    const digest = createHash("sha256").update(JSON.stringify(payload)).digest("base64");
    const entry = before.get(id);
    if (entry?.digest === digest && !entry.isWithdrawn) return entry;
    return { type, id, localId, digest, at: nextMoment(), isWithdrawn: false };
  });
  const gone = known
    .filter(({ id }) => !live.has(id))
    .map((entry) => (entry.isWithdrawn ? entry : { ...entry, at: nextMoment(), isWithdrawn: true }));
  return [...present, ...gone].sort((a, b) => a.at.localeCompare(b.at));
}
