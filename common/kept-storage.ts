import { HISTORY_ROOM, writeNewest } from "./newest-results.ts";

/*
 * The main process keeps a second copy of what pages store. A mark in the storage itself says whose records
 * it holds and how much of them the copy has, so that either side can tell which of the two is behind.
 */

export const MARK_KEY = "vazuzevu_kept";

/**
 * So many characters the mark always takes, whatever it says. In a full storage it could not grow, and an old
 * mark has the next start bring old values back.
 */
const MARK_LENGTH = 1000;

/** Where pages note which subjects are installed, by slug: for the day when the question bank has to begin anew. */
export const SUBJECTS_KEY = "vazuzevu_content_versions";

/** The student's results, the newest first: by far the longest value, and the one that takes what room there is. */
export const HISTORY_KEY = "test_history";

/** What every place with a student's records says of itself. */
export interface PlaceMark {
  /** The account whose records lie here; empty for nobody's yet. */
  student: string;
  /** How often changes were handed to the copy. */
  revision: number;
}

export interface StorageMark extends PlaceMark {
  /** The keys that changed since then; true when the copy lacks everything. */
  unsaved: string[] | true;
}

export type Owner = "student" | "computer";

/** Changed values for the copy, beside one text that holds them one after the other. */
export interface StorageChanges {
  student: string;
  revision: number;
  /** These are all that there are: others have gone. */
  isAll: boolean;
  /** With the length of its value, or null when the key has gone. */
  keys: [owner: Owner, key: string, length: number | null][];
}

/** What a page's storage is to become. Without values it stays as it is. */
export interface StorageContent {
  mark: StorageMark;
  values?: [key: string, value: string][];
  /** Keys whose present values are newer than the copy's. */
  newer?: string[];
}

/** A page's local storage, as far as it matters here. */
type PageStorage = Record<"getItem", (key: string) => string | null> &
  Record<"setItem", (key: string, value: string) => void> &
  Record<"clear", () => void>;

export function readMark(storage: PageStorage): StorageMark | null {
  try {
    return JSON.parse(storage.getItem(MARK_KEY) ?? "null");
  } catch {
    return null;
  }
}

/** False when the storage has no room for it, which only happens to a storage without a mark. */
export function writeMark(storage: PageStorage, mark: StorageMark) {
  const text = JSON.stringify(mark);
  // With too many keys to name them, the copy is to take everything.
  const fitting = text.length > MARK_LENGTH ? JSON.stringify({ ...mark, unsaved: true }) : text;
  return attempt(() => storage.setItem(MARK_KEY, fitting.padEnd(MARK_LENGTH)));
}

export function takeContent(storage: PageStorage, { mark, values, newer = [] }: StorageContent) {
  const staying = newer.map((key) => [key, storage.getItem(key) ?? ""] as const);
  if (values) {
    storage.clear();
    // Room for the mark. As long as it is blank the storage counts as empty: a power cut means to begin again.
    storage.setItem(MARK_KEY, " ".repeat(MARK_LENGTH));
  }
  for (const [key, value] of [...(values ?? []), ...staying]) {
    attempt(() => (key === HISTORY_KEY ? takeNewest(storage, value) : storage.setItem(key, value)));
  }
  writeMark(storage, mark);
}

/** The computer's own values may have grown while the student was away. */
function takeNewest(storage: PageStorage, history: string) {
  const write = (text: string) => attempt(() => storage.setItem(HISTORY_KEY, text));
  if (history.length > HISTORY_ROOM || !write(history))
    writeNewest(JSON.parse(history), (newest) => write(JSON.stringify(newest)));
}

/** What doesn't fit stays in the copy. */
function attempt(write: () => void) {
  try {
    write();
    return true;
  } catch {
    return false;
  }
}
