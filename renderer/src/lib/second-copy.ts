import {
  MARK_KEY,
  type Owner,
  readMark,
  type StorageChanges,
  type StorageMark,
  takeContent,
  writeMark,
} from "#common/kept-storage.ts";
import { bridge, requireBridge } from "./bridge.ts";
import { everyValueChanged, insist, NotStored, watchStorage, whoseIs } from "./storage.ts";

/*
 * The main process keeps a second copy of what pages store, for each student. It hears of changes a moment
 * later. The mark in the storage names those that it lacks, so none is forgotten when the page goes first.
 */

const SAVE_DELAY_MS = 300;
/** After a failure, as on a full disk. */
const RETRY_DELAY_MS = 10_000;
/** Characters that are handed over at once: no key press waits for more. */
const PART_LENGTH = 100_000;

/** Null in a page without the application around it. */
let mark: Pick<StorageMark, "student" | "revision"> | null = null;
/** Keys that changed since the copy was last told, and those that it is being told of. */
const changed = new Set<string>();
let onTheWay: string[] = [];
let lacksAll = false;
let isSaveDue = false;
let isExchanged = false;

/** Begins with a page: its bridge has set the storage right already. */
export function keepSecondCopy() {
  if (bridge()) begin(readMark(localStorage));
  watchStorage(noteChange);
}

/** True once this page has seen more than one student's. */
export const haveRecordsChanged = () => isExchanged;

/**
 * Lays this account's records into the storage, and those of whoever was here before to rest. Nobody's are
 * those of an empty account.
 */
export function takeUpRecordsOf(account: string) {
  const records = bridge()?.records;
  if (!mark || !records || mark.student === account) return;
  // Whoever is the first to sign in takes over everything, also what was here before there was a copy.
  const isFirst = mark.student === "";
  const content = (!isFirst && enter(lacksAll)) || enter(true);
  insist(content !== null, "The records of the student before you");
  if (!content) return;
  takeContent(localStorage, content);
  begin(content.mark);
  if (!content.values) return;
  isExchanged = true;
  everyValueChanged();

  function enter(isAll: boolean) {
    const { changes, texts } = handOver(isAll ? allKeys() : [...changed, ...onTheWay], isAll);
    try {
      return records?.enter(account, changes, texts.join("")) ?? null;
    } catch (failure) {
      throw new NotStored(NO_ROOM_FOR_RECORDS, { cause: failure });
    }
  }
}

const NO_ROOM_FOR_RECORDS =
  "This computer has no room to keep each student's work apart. Free some space on its disk and try again.";

/**
 * Nothing of this student stays in the storage or in any copy, and nothing of anybody else goes. The computer's
 * own values are forgotten apart.
 */
export function forgetRecords(whose: Owner) {
  const content = bridge()?.records.forget(whose);
  if (!content) return;
  takeContent(localStorage, content);
  begin(content.mark);
  everyValueChanged();
}

function begin(stored: StorageMark | null) {
  mark = stored && { student: stored.student, revision: stored.revision };
  lacksAll = stored?.unsaved === true;
  onTheWay = [];
  changed.clear();
  for (const key of Array.isArray(stored?.unsaved) ? stored.unsaved : []) changed.add(key);
  if (lacksAll || changed.size > 0) saveIn(SAVE_DELAY_MS);
}

function noteChange(key: string) {
  if (!mark) return;
  if (!changed.has(key)) {
    changed.add(key);
    noteInStorage();
  }
  saveIn(SAVE_DELAY_MS);
}

function noteInStorage() {
  if (mark)
    writeMark(localStorage, { ...mark, unsaved: lacksAll || [...new Set([...onTheWay, ...changed])] });
}

function saveIn(delayMs: number) {
  if (isSaveDue) return;
  isSaveDue = true;
  setTimeout(async () => {
    const hasFailed = !(await save());
    isSaveDue = false;
    if (changed.size > 0 || lacksAll) saveIn(hasFailed ? RETRY_DELAY_MS : SAVE_DELAY_MS);
  }, delayMs);
}

/** False when the copy could not be told. */
async function save() {
  if (!mark) return true;
  const isAll = lacksAll;
  const before = mark;
  const begun = { ...mark, revision: mark.revision + 1 };
  mark = begun;
  onTheWay = isAll ? allKeys() : [...changed];
  changed.clear();
  noteInStorage();

  const isTaken = await send(onTheWay, isAll).catch(() => null);
  // Somebody else has signed in meanwhile, and the copy was told of everything then.
  if (mark !== begun) return true;
  if (isTaken === null) {
    mark = before;
    for (const key of onTheWay) changed.add(key);
  } else lacksAll = !isTaken;
  onTheWay = [];
  noteInStorage();
  return isTaken !== null;
}

/** False when the copy needs all there is. */
async function send(keys: string[], isAll: boolean) {
  const { records } = requireBridge();
  const begun = mark;
  const { changes, texts } = handOver(keys, isAll);
  for (const text of texts) {
    for (let at = 0; at < text.length; at += PART_LENGTH) {
      await records.part(text.slice(at, at + PART_LENGTH));
      if (mark !== begun) return true;
    }
  }
  return records.save(changes);
}

function handOver(keys: string[], isAll: boolean) {
  const values = [...new Set(keys)].map((key) => [key, localStorage.getItem(key)] as const);
  const changes: StorageChanges = {
    student: mark?.student ?? "",
    revision: mark?.revision ?? 0,
    isAll,
    keys: values.map(([key, value]) => [ownerOf(key), key, value?.length ?? null]),
  };
  return { changes, texts: values.map(([, value]) => value ?? "") };
}

const ownerOf = (key: string) => (whoseIs(key) === "computer" ? "computer" : "student");

const allKeys = () => Object.keys(localStorage).filter((key) => key !== MARK_KEY);
