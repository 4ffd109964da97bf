/*
 * The main process keeps a second copy of what pages store. A mark in the storage itself says whose records
 * it holds and how much of them the copy has, so that either side can tell which of the two is behind.
 */

export const MARK_KEY = "vazuzevu_kept";

/** Where pages note which subjects are installed, by slug: for the day when the question bank has to begin anew. */
export const SUBJECTS_KEY = "vazuzevu_content_versions";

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

export function takeContent(storage: PageStorage, { mark, values, newer = [] }: StorageContent) {
  const staying = newer.map((key) => [key, storage.getItem(key) ?? ""] as const);
  // Without its mark a storage counts as empty, so a power cut on the way only means to begin again.
  if (values) storage.clear();
  for (const [key, value] of [...(values ?? []), ...staying]) attempt(() => storage.setItem(key, value));
  attempt(() => storage.setItem(MARK_KEY, JSON.stringify(mark)));
}

/** What doesn't fit stays in the copy. */
function attempt(write: () => void) {
  try {
    write();
  } catch {}
}
