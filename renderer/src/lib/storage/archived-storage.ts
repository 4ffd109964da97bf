import {
  fingerprints,
  LEFT_OUT,
  MARK_KEY,
  type Owner,
  putRight,
  readMark,
  type StorageChanges,
  type StorageMark,
  takeContent,
  writeMark,
} from "#common/kept-storage.ts";
import type { VazuzevuBridge } from "../../../../main/contract.ts";
import { bridge, requireBridge } from "../bridge.ts";
import { everyValueChanged, NotStored, watchStorage, whoseIs } from "./storage.ts";

/*
 * The main process archives what pages store, for each student, a moment after it changes. The mark in the
 * storage names the keys that it wasn't told of yet, so none is forgotten when the page goes first.
 */

const SAVE_DELAY_MS = 300;
/** After a failure, as on a full disk. */
const RETRY_DELAY_MS = 10_000;
/** Characters that are handed over at once: no key press waits for more. */
const PART_LENGTH = 100_000;

type Archive = VazuzevuBridge["records"];

/** Null in a page without the application around it. */
let mark: StorageMark | null = null;
/** Keys that the archive was not told of yet. */
const changed = new Set<string>();
/** There may be more of them. */
let mustCompare = false;
let isSaveDue = false;

/** Begins with a page: its bridge has put the storage right already. */
export function archiveStorage() {
  if (bridge()) begin(readMark(localStorage));
  watchStorage(noteChange);
}

/** Whose records this page works with, by the archive's id. */
export const presentStudent = () => mark?.student;

/**
 * Lays this account's records into the storage, once those of whoever was here before are archived. Nobody's are
 * those of an empty account.
 */
export function takeUpRecordsOf(account: string) {
  const archive = bridge()?.records;
  if (!archive) return;
  try {
    const { student, account: present } = insistOnMark(archive);
    if (present === account) return;
    for (const key of archive.compareNow("storage", student, fingerprints(storedValues()))) changed.add(key);
    const { changes, values } = handOver({ isComplete: true });
    const content = archive.enter(account, changes, values.join(""));
    takeContent(localStorage, content);
    begin(content.mark);
    if (content.isWhole) everyValueChanged();
  } catch (failure) {
    throw new NotStored(NO_ROOM_FOR_RECORDS, { cause: failure });
  }
}

const NO_ROOM_FOR_RECORDS =
  "This computer has no room to keep each student's work apart. Free some space on its disk and try again.";

/**
 * Nothing of this student stays in the storage or in the archive, and nothing of anybody else goes. The computer's
 * own values are forgotten apart.
 */
export function forgetRecords(whose: Owner) {
  const archive = bridge()?.records;
  if (!archive) return;
  const content = archive.forget(whose === "computer" ? whose : insistOnMark(archive).student);
  takeContent(localStorage, content);
  begin(content.mark);
  everyValueChanged();
}

/** There is none yet in a storage that was full already when the archive began. */
function insistOnMark(archive: Archive) {
  const found = mark ?? (putRight(localStorage, archive.begin) as StorageMark);
  if (!mark) begin(found);
  return found;
}

function begin(stored: StorageMark | null) {
  mark = stored;
  mustCompare = stored?.unsaved === true;
  changed.clear();
  for (const key of Array.isArray(stored?.unsaved) ? stored.unsaved : []) changed.add(key);
  if (mustCompare || changed.size > 0) saveIn(SAVE_DELAY_MS);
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
  if (mark) writeMark(localStorage, { ...mark, unsaved: mustCompare || [...changed] });
}

function saveIn(delayMs: number) {
  if (isSaveDue) return;
  isSaveDue = true;
  setTimeout(async () => {
    const nextDelayMs = await save().then(
      () => SAVE_DELAY_MS,
      () => RETRY_DELAY_MS,
    );
    isSaveDue = false;
    if (mustCompare || changed.size > 0) saveIn(nextDelayMs);
  }, delayMs);
}

async function save() {
  if (!mark) return;
  const isTaken = !mustCompare && (await send({ isComplete: false }));
  if (isTaken) return;
  const prints = fingerprints(storedValues());
  for (const key of await requireBridge().records.compare("storage", mark.student, prints)) changed.add(key);
  await send({ isComplete: true });
  mustCompare = false;
  noteInStorage();
}

/** False when the archive lacks more than these changes, as after damage. */
async function send(more: { isComplete: boolean }) {
  const { changes, values } = handOver(more);
  const begun = mark;
  const archive = requireBridge().records;
  for (const value of values) {
    for (let at = 0; at < (value?.length ?? 0); at += PART_LENGTH) {
      await archive.part(value?.slice(at, at + PART_LENGTH) ?? "");
      // Somebody has signed in meanwhile, and everything was archived then.
      if (mark !== begun) return true;
    }
  }
  if (!(await archive.save(changes))) return false;
  if (mark !== begun) return true;
  changes.keys.forEach(([, key], at) => {
    if (localStorage.getItem(key) === values[at]) changed.delete(key);
  });
  noteInStorage();
  return true;
}

/** The storage gets the new revision first: should a power cut take its latest changes, it has the lower one. */
function handOver({ isComplete }: { isComplete: boolean }) {
  const { student, revision } = mark as StorageMark;
  mark = { ...(mark as StorageMark), revision: revision + 1 };
  noteInStorage();
  const keys = [...changed];
  const values = keys.map((key) => localStorage.getItem(key));
  const changes: StorageChanges = {
    student,
    revision: revision + 1,
    isComplete,
    keys: keys.map((key, at) => [ownerOf(key), key, values[at]?.length ?? null]),
  };
  return { changes, values };
}

const ownerOf = (key: string): Owner => (whoseIs(key) === "computer" ? "computer" : "student");

/** All that the archive should have. */
const storedValues = () =>
  Object.entries(localStorage).filter(([key, value]): boolean => key !== MARK_KEY && value !== LEFT_OUT);
