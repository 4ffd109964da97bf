import { messageOf } from "#common/failure.ts";
import { syncUnifiedContent as syncContent } from "~/lib/subjects/content-sync.ts";
import { db } from "../db/db.ts";
import { reconcileCatalog } from "./contentReconcile.ts";
import { CONTENT_TYPES } from "./contentRegistry.ts";

export interface ContentSyncResult {
  ok: boolean;
  /** Number of received items, including those that these pages ignore. */
  itemsSeen: number;
  /** Number of records that were removed because the server no longer lists them, by type. */
  removed?: Record<string, number>;
  error?: string;
}

/**
 * Fetches the content changes since the last sync. After the last page, removes content that the server no longer
 * lists. Never throws: the next sync continues after the last page that arrived.
 */
export async function syncUnifiedContent(): Promise<ContentSyncResult> {
  const opening = await db.init().then(() => null, messageOf);
  const { isCaughtUp, ...run } =
    opening === null
      ? await syncContent({ kinds: CONTENT_TYPES, isAnonymous: true, onFullStorage })
      : { ok: false, itemsSeen: 0, isCaughtUp: false, error: opening };
  if (!run.ok) console.warn("[unifiedContentSync] sync failed, will retry next launch:", run.error);
  if (!run.ok || !isCaughtUp) return run;
  const { ok, removed } = await reconcileCatalog(db);
  return ok && Object.keys(removed).length > 0 ? { ...run, removed } : run;
}

const onFullStorage = (key: string) =>
  console.warn("[unifiedContentSync] cache write failed for", key, "The storage is full.");
