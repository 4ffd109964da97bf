import { messageOf } from "#common/failure.ts";
import { syncUnifiedContent as syncContent } from "~/lib/subjects/content-sync.ts";
import { db } from "../db/db.ts";
import { reconcileCatalog } from "./contentReconcile.ts";
import { CONTENT_TYPES } from "./contentRegistry.ts";

export interface ContentSyncResult {
  ok: boolean;
  /** How many items came, of use here or not. */
  itemsSeen: number;
  /** How many records the server no longer has, by type. */
  removed?: Record<string, number>;
  error?: string;
}

/**
 * Fetches what has changed on the server since the last time and, once nothing is left to fetch, removes what it
 * no longer has. Never fails: the next visit goes on from the last page that arrived.
 */
export async function syncUnifiedContent(): Promise<ContentSyncResult> {
  const opening = await db.init().then(() => null, messageOf);
  const { isCaughtUp, ...run } =
    opening === null
      ? await syncContent({ kinds: CONTENT_TYPES, isAnonymous: true })
      : { ok: false, itemsSeen: 0, isCaughtUp: false, error: opening };
  if (!run.ok) console.warn("[unifiedContentSync] sync failed, will retry next launch:", run.error);
  if (!run.ok || !isCaughtUp) return run;
  const { ok, removed } = await reconcileCatalog(db);
  return ok && Object.keys(removed).length > 0 ? { ...run, removed } : run;
}
