import { fnv1a } from "./fnv1a.ts";
import { HISTORY_ROOM, writeNewest } from "./newest-results.ts";

/*
 * What pages store is handed to the main process's archive, which has every student's records. A mark in the
 * storage itself says whose it holds, and by its revision which of the two sides has more.
 */

export const MARK_KEY = "vazuzevu_kept";

/** The mark always takes at least so many characters: in a full storage it could not grow. */
const MARK_LENGTH = 1000;

/** Where pages note which subjects are installed, by slug: for the day when the question bank has to begin anew. */
export const SUBJECTS_KEY = "vazuzevu_content_versions";

/** The student's results, the newest first: by far the longest value, and the one that takes what room there is. */
export const HISTORY_KEY = "test_history";

/** Where the present student's records lie: what pages store, their rows in the question bank, their lessons. */
export type Place = "storage" | "bank" | "learning";

/** What every place says of itself. */
export interface PlaceMark {
  /** Whose they are, by the id that the archive gave this student, and no other one ever gets. */
  student: string;
  /** Counts how often changes were handed to the archive. The side with the lower number has lost some. */
  revision: number;
}

export interface StorageMark extends PlaceMark {
  /** The student's account; empty until the first sign-in. */
  account: string;
  /** The keys that changed since then; true when they can't be named. */
  unsaved: string[] | true;
}

export type Owner = "student" | "computer";

/** A value of the storage under its key, or a record under the names of its table and itself. */
export type NamedText = [name: string, text: string];

/** Shows whether the archive has the same text, without the text. */
export type Fingerprint = [name: string, print: number];

export const fingerprints = (texts: NamedText[]) =>
  texts.map(([name, text]): Fingerprint => [name, fnv1a(text)]);

/** Changed values for the archive, beside one text that holds them one after the other. */
export interface StorageChanges extends PlaceMark {
  /** The archive lacks nothing but these. */
  isComplete: boolean;
  /** With the length of its value, or null when the key has gone. */
  keys: [owner: Owner, key: string, length: number | null][];
}

/** What a page's storage is to become. */
export interface StorageContent {
  mark: StorageMark;
  values: NamedText[];
  /** Nothing else stays in it. */
  isWhole: boolean;
}

/** A page's local storage, as far as it matters here. */
type PageStorage = Record<"getItem", (key: string) => string | null> &
  Record<"setItem", (key: string, value: string) => void> &
  Record<"clear", () => void>;

/** Makes a storage what the main process says it has to be. */
export function putRight(
  storage: PageStorage,
  ask: (mark: StorageMark | null, keys: string[]) => StorageContent | null,
) {
  const mark = readMark(storage);
  const content = ask(mark, Object.keys(storage));
  if (content) takeContent(storage, content);
  return content?.mark ?? mark;
}

export function readMark(storage: PageStorage): StorageMark | null {
  try {
    const mark = JSON.parse(storage.getItem(MARK_KEY) ?? "null");
    // Version 1.0 knew students by their account alone.
    return mark && { account: mark.student, ...mark };
  } catch {
    return null;
  }
}

export function writeMark(storage: PageStorage, mark: StorageMark) {
  const write = (mark: StorageMark) => put(storage, MARK_KEY, JSON.stringify(mark).padEnd(MARK_LENGTH));
  if (!write(mark)) write({ ...mark, unsaved: true });
}

export function takeContent(storage: PageStorage, { mark, values, isWhole }: StorageContent) {
  if (isWhole) {
    storage.clear();
    // Room for the mark. As long as it is blank the storage counts as empty: a power cut means to begin again.
    storage.setItem(MARK_KEY, " ".repeat(MARK_LENGTH));
  }
  for (const [key, value] of values) {
    const isTaken = key === HISTORY_KEY ? takeNewest(storage, value) : put(storage, key, value);
    // It stays in the archive. A key that is missing would look like damage.
    if (!isTaken) put(storage, key, LEFT_OUT);
  }
  writeMark(storage, mark);
}

/** Stands for a value that has no room in a storage, and reads as if there were none. */
export const LEFT_OUT = "";

/** The computer's own values may have grown while the student was away. */
function takeNewest(storage: PageStorage, history: string) {
  const write = (text: string) => put(storage, HISTORY_KEY, text);
  if (history.length <= HISTORY_ROOM && write(history)) return true;
  try {
    return writeNewest(JSON.parse(history), (newest) => write(JSON.stringify(newest)));
  } catch {
    return false;
  }
}

/** False when there is no room for it. */
function put(storage: PageStorage, key: string, value: string) {
  try {
    storage.setItem(key, value);
    return true;
  } catch {
    return false;
  }
}
