import { contentSync } from "#common/api/content-sync.ts";
import { messageOf } from "#common/failure.ts";
import { isRecord } from "#common/is-record.ts";
import type { ContentRow, ContentSyncBatch } from "#common/records.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { bridge } from "../bridge.ts";
import { insist } from "../storage.ts";
import { stored } from "../stored.ts";
import { type ContentRelationship, updateContentGraph } from "./content-graph.ts";
import {
  CONTENT_TYPES,
  GLOBAL_TYPES,
  type GlobalType,
  getContentType,
  SUBJECT_TYPES,
} from "./content-types.ts";
import { text } from "./synced-records.ts";

export interface ContentSyncResult {
  ok: boolean;
  /** How many items came, of use here or not. */
  itemsSeen: number;
  error?: string;
}

interface ContentSyncPage {
  items: SyncItem[];
  deletions: Deletion[];
  relationships: ContentRelationship[];
  /** Where the next page begins. */
  cursor: string;
  hasMore: boolean;
}

interface SyncItem {
  type: string;
  /** The server's own; the payload holds the one that this computer uses. */
  id: string;
  subjectSlug?: string;
  payload: ContentRow;
}

interface Deletion {
  type: string;
  /** The one that this computer uses. */
  id: string;
  /** The server's own. Older servers send it as `id`. */
  itemId?: string;
}

const MOST_PAGES = 50;
const FULL_PAGE = 500;
const MOST_CACHED = 600;

let isBegunAnew = false;

/**
 * Fetches what has changed on the server since the last time, page by page; a run that is cut short goes on
 * from its last page. Never fails.
 */
export async function syncUnifiedContent(): Promise<ContentSyncResult> {
  let itemsSeen = 0;
  try {
    let installed = await subjectsHere();
    for (let pages = 1; pages <= MOST_PAGES; pages++) {
      isBegunAnew = false;
      const since = stored.contentSyncCursor.read();
      const page = await fetchPage(installed.length > 0, since);
      itemsSeen += page.items.length;
      // Asked again with each page: on a slow line subjects come and go while it is on its way.
      installed = await subjectsHere();
      await takePage(page, installed);
      if (isBegunAnew) {
        pages = 0;
        continue;
      }
      insist(stored.contentSyncCursor.write(page.cursor), "The state of the content sync");
      if (!page.hasMore || page.cursor === since) break;
    }
    return { ok: true, itemsSeen };
  } catch (failure) {
    return { ok: false, itemsSeen, error: messageOf(failure) };
  }
}

/**
 * The next page is the first one again, also for a run that is under way. A subject that was just installed
 * needs this: what came for it earlier was passed over, or went with the rows that its package replaced.
 */
export function beginContentSyncAnew() {
  isBegunAnew = true;
  stored.contentSyncCursor.remove();
}

const subjectsHere = async () => (await bridge()?.query.listInstalledSubjects()) ?? [];

async function fetchPage(hasSubjects: boolean, since: string): Promise<ContentSyncPage> {
  const types = hasSubjects ? [...GLOBAL_TYPES, ...SUBJECT_TYPES] : GLOBAL_TYPES;
  const page = await call(contentSync.page, { query: { types, since } }).catch((failure) => {
    throw new Error(whyNoPage(failure));
  });
  const { items, deletions, relationships, cursor, hasMore } = page;
  return {
    // One damaged entry would otherwise hold up the whole sync for good.
    items: recordsIn(items),
    deletions: recordsIn(deletions),
    relationships: recordsIn(relationships),
    cursor,
    hasMore: hasMore ?? items.length + deletions.length >= FULL_PAGE,
  };
}

/** The runner tells from the text whether another try is worth it. */
function whyNoPage(failure: unknown) {
  if (!(failure instanceof ApiError)) return messageOf(failure);
  if (failure.status > 0) return `HTTP ${failure.status}`;
  return failure.data === null ? failure.message : "malformed /content/sync response";
}

const recordsIn = <Entry>(list: unknown[]) => list.filter(isRecord) as Entry[];

/** Everything in here may happen twice: a page that was not taken whole comes again. */
async function takePage({ items, deletions, relationships }: ContentSyncPage, installed: string[]) {
  const wanted = items.filter((item) => isWanted(item, installed));
  const batch = { flashcards: [], syllabus: [], library: [], deletions: {} } as Required<ContentSyncBatch>;
  for (const kind of CONTENT_TYPES) {
    const sent = wanted.filter(({ type }) => type === kind.type);
    const withdrawn = deletions.filter(({ type }) => type === kind.type).map(({ id }) => String(id));
    if (kind.scope === "global") {
      updateCache(
        kind,
        sent.map(({ payload }) => payload),
        withdrawn,
      );
    } else {
      batch[kind.bucket] = sent.map(({ payload, subjectSlug = "" }) => ({ payload, slug: subjectSlug }));
      batch.deletions[kind.type] = withdrawn;
    }
  }
  const { deletions: gone, ...rows } = batch;
  const isEmpty = [...Object.values(rows), ...Object.values(gone)].every((list) => list.length === 0);
  if (!isEmpty) await bridge()?.mutation.applyContentSyncPage(batch);

  updateContentGraph(
    relationships,
    Object.fromEntries(wanted.map((item) => [item.id, indexEntryOf(item)])),
    deletions.map(({ id, itemId }) => itemId ?? id),
  );
}

function isWanted({ type, subjectSlug, payload }: SyncItem, installed: string[]) {
  const kind = getContentType(type);
  if (!kind || !isRecord(payload)) return false;
  return kind.scope === "global" || (subjectSlug !== undefined && installed.includes(subjectSlug));
}

/** What was written last stands last, and stays longest. */
function updateCache({ cache, toRecord }: GlobalType, sent: ContentRow[], withdrawn: string[]) {
  if (sent.length + withdrawn.length === 0) return;
  const fresh = new Map(sent.map(toRecord).map((record) => [record.id, record]));
  const untouched = cache.read().filter(({ id }) => !fresh.has(id) && !withdrawn.includes(id));
  const records = [...untouched, ...fresh.values()].slice(-MOST_CACHED);
  if (!cache.write(records)) cache.keep(records.slice(records.length / 2));
}

function indexEntryOf({ type, subjectSlug, payload }: SyncItem) {
  const kind = getContentType(type);
  const { title, front, topic } = payload;
  return kind?.scope === "global"
    ? { localId: kind.toRecord(payload).id, contentType: type, title: text(title), subjectSlug }
    : {
        localId: text(payload.id),
        contentType: type,
        title: text(title) || text(front) || text(topic),
        subjectSlug,
      };
}
