import { fnv1a } from "./fnv1a.ts";
import { joinTexts } from "./join-texts.ts";
import { HISTORY_ROOM, historyText, writeFitting } from "./newest-results.ts";

/*
 * Pages' local storage is copied to the main process's archive, which has every student's records. A mark in the storage
 * names the student it belongs to, and its revision shows which of both sides is newer.
 */

export const MARK_KEY = "vazuzevu_kept";

/** The mark is padded to this length, as it couldn't grow in a full storage. */
const MARK_LENGTH = 1000;

/** Key of the installed subjects by slug, from which a damaged question bank is rebuilt. */
export const SUBJECTS_KEY = "vazuzevu_content_versions";

/** Key of a student's profile, which lists the subjects that the student has chosen. */
export const PROFILE_KEY = "vazuzevu_user_stats";

/** Key of the test results, newest first. It is by far the longest value, and shortened if room is short. */
export const HISTORY_KEY = "test_history";

/** Key prefix of damaged values, which are kept for repair. */
export const ASIDE = "vazuzevu_damaged_";

/** Key of the running test. */
export const TEST_KEY = "active_test_session";

/** The three places with the present student's records: local storage, the question bank, the learning store. */
export type Place = "storage" | "bank" | "learning";

/** The mark that each place has. */
export interface PlaceMark {
  /** The student's id in the archive, which is never reused. */
  student: string;
  /** Raised before each archiving. The side with the lower revision has lost changes. */
  revision: number;
}

/** The archive's reply to changes: it may lack earlier ones, or have later ones, which replace the place's records. */
export type Receipt = "stored" | "incomplete" | "outdated";

export interface StorageMark extends PlaceMark {
  /** The student's account; empty until the first sign-in. */
  account: string;
  /** The archive's version when it last wrote this mark. It rises with each sign-in. */
  version?: number;
  /** The keys that changed since then; true if there was no room to list them. */
  unsaved: string[] | true;
  /**
   * Exists while it is unknown whether the storage is outdated, because the archive couldn't be read. Lists those of the
   * unsaved keys that changed since.
   */
  late?: string[];
}

export type Owner = "student" | "computer";

/** A key of the storage with its value, or a record's table and id with its JSON. */
export type NamedText = [name: string, text: string];

/** A hash of a text, to compare it with the archive's. */
export type Fingerprint = [name: string, print: number];

export const fingerprints = (texts: NamedText[]) =>
  texts.map(([name, text]): Fingerprint => [name, fnv1a(text)]);

/** Changes for the archive. The values are sent as one separate text, one after the other. */
export interface StorageChanges extends PlaceMark {
  /** True if these are all the changes that the archive lacks. */
  isComplete: boolean;
  /** Each key with the length of its value; null if it was removed. */
  keys: [owner: Owner, key: string, length: number | null][];
}

/** The content that a page's storage should get. */
export interface StorageContent {
  mark: StorageMark;
  values: NamedText[];
  /** True if everything else is to be removed. */
  isWhole: boolean;
}

/** The used methods of local storage. */
type PageStorage = Record<"getItem", (key: string) => string | null> &
  Record<"setItem", (key: string, value: string) => void> &
  Record<"clear", () => void>;

/**
 * Asks the main process for the right content and writes it. Returns the storage's mark. An outdated storage is replaced,
 * except for the work that was done in it while the archive couldn't be read. If the archive may lack records, as
 * `unsaved` in its mark says, everything is joined.
 */
export function restoreStorage(
  storage: PageStorage,
  ask: (mark: StorageMark | null, keys: string[], leftOut: string[]) => StorageContent | null,
) {
  const mark = readMark(storage);
  const keys = Object.keys(storage);
  const leftOut = keys.filter((key) => storage.getItem(key) === LEFT_OUT);
  const late = mark?.late ?? [];
  let content: StorageContent | null;
  try {
    content = ask(mark, keys, leftOut);
  } catch (failure) {
    if (mark) writeMark(storage, { ...mark, late });
    throw failure;
  }
  if (!content) return mark;
  const isOutdated = content.isWhole && content.mark.student === mark?.student;
  if (isOutdated) {
    const own = keys.filter((key) => key !== MARK_KEY && !leftOut.includes(key));
    content = withChanges(content, storage, content.mark.unsaved === true ? own : late);
  }
  return writeContent(storage, content);
}

function withChanges({ mark, values, isWhole }: StorageContent, storage: PageStorage, changed: string[]) {
  // Written first, as there may not be room for everything. The history stays last and is shortened to fit.
  const first = changed.filter((key) => key !== HISTORY_KEY).map((key): NamedText => [key, ""]);
  const joined = new Map([...first, ...values]);
  for (const key of changed) {
    const here = storage.getItem(key);
    if (here === null) joined.delete(key);
    else joined.set(key, joinTexts(joined.get(key) ?? "", here));
  }
  return {
    mark: { ...mark, unsaved: mark.unsaved === true || changed },
    values: [...joined],
    isWhole: isWhole && mark.unsaved !== true,
  };
}

export function readMark(storage: PageStorage): StorageMark | null {
  try {
    return JSON.parse(storage.getItem(MARK_KEY) ?? "null");
  } catch {
    return null;
  }
}

export function writeMark(storage: PageStorage, mark: StorageMark) {
  const write = (mark: StorageMark) => put(storage, MARK_KEY, JSON.stringify(mark).padEnd(MARK_LENGTH));
  if (!write(mark)) write({ ...mark, unsaved: true, late: mark.late && [] });
}

/** Returns the mark that the storage has then. */
export function writeContent(storage: PageStorage, { mark, values, isWhole }: StorageContent): StorageMark {
  if (isWhole) {
    storage.clear();
    // Reserves room for the mark. While it is blank, the storage counts as empty, so a power cut here is harmless.
    storage.setItem(MARK_KEY, " ".repeat(MARK_LENGTH));
  }
  const leftOut = new Set<string>();
  for (const [key, value] of values) {
    const isTaken = key === HISTORY_KEY ? writeHistory(storage, value) : put(storage, key, value);
    if (isTaken) continue;
    // The value stays in the archive. The empty text shows that the key isn't missing because of damage.
    put(storage, key, LEFT_OUT);
    leftOut.add(key);
  }
  const unsaved = mark.unsaved === true || mark.unsaved.filter((key) => !leftOut.has(key));
  const written = { ...mark, unsaved };
  writeMark(storage, written);
  return written;
}

/** Placeholder for a value without room in the storage. It reads as a missing value. */
export const LEFT_OUT = "";

/** Writes as much of the history as fits: shared values may have grown since the student's last sign-in. */
function writeHistory(storage: PageStorage, history: string) {
  if (history.length <= HISTORY_ROOM && put(storage, HISTORY_KEY, history)) return true;
  try {
    return writeFitting(JSON.parse(history), (fitting) => put(storage, HISTORY_KEY, historyText(fitting)));
  } catch {
    return false;
  }
}

/** Returns false if there is no room. */
function put(storage: PageStorage, key: string, value: string) {
  try {
    storage.setItem(key, value);
    return true;
  } catch {
    return false;
  }
}
