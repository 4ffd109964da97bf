import { messageOf } from "#common/failure.ts";
import {
  fingerprints,
  LEFT_OUT,
  MARK_KEY,
  type Owner,
  type Receipt,
  readMark,
  restoreStorage,
  type StorageChanges,
  type StorageMark,
  writeContent,
  writeMark,
} from "#common/storage-archive.ts";
import type { VazuzevuBridge } from "../../../../main/contract.ts";
import { bridge, requireBridge } from "../bridge.ts";
import { everyValueChanged, NotStored, watchStorage, whoseIs } from "./storage.ts";

/*
 * Copies local storage to the main process's archive, a moment after each change. The mark in the storage lists the
 * keys that aren't archived yet, in case the page is closed before.
 */

const SAVE_DELAY_MS = 300;
/** After a failure, such as a full disk. */
const RETRY_DELAY_MS = 10_000;
/** Characters sent at once, so that a long value doesn't block the page. */
const PART_LENGTH = 100_000;

type Archive = VazuzevuBridge["records"];

/** Null if the page runs outside the application. */
let mark: StorageMark | null = null;
/** Keys that aren't archived yet. */
const changed = new Set<string>();
/** True if there may be more changes than the noted ones, so that everything has to be compared. */
let mustCompare = false;
let isSaveDue = false;

/** Starts archiving. The bridge script has already restored the storage if needed. */
export function archiveStorage() {
  if (bridge()) begin(readMark(localStorage));
  watchStorage(noteChange);
}

/** The present student's id in the archive. */
export const presentStudent = () => mark?.student;

/**
 * Archives the present student's records and replaces them by those of this account. An empty account stands for
 * nobody. Work from a trial is found by the email address or phone number, which the server must have verified.
 */
export function switchRecordsTo(account: string, emailOrPhone = "") {
  const archive = bridge()?.records;
  if (!archive) return;
  try {
    const { student, account: present } = checkedMark(archive);
    if (present === account) return;
    for (const key of archive.compareNow("storage", student, fingerprints(storedValues()))) changed.add(key);
    const { changes, values } = takeChanges({ isComplete: true });
    const content = archive.enter(account, changes, values.join(""), emailOrPhone);
    begin(writeContent(localStorage, content));
    if (content.isWhole) everyValueChanged();
  } catch (failure) {
    const isLocked = messageOf(failure).includes("locked");
    throw new NotStored(isLocked ? IN_USE : NO_ROOM_FOR_RECORDS, { cause: failure });
  }
}

const IN_USE = "Another program is using Vazuzevu's files on this computer. Try again in a moment.";
const NO_ROOM_FOR_RECORDS =
  "This computer has no room to keep each student's work apart. Free some space on its disk and try again.";

/** Deletes the student's records, or the shared values, from the storage and the archive. Those of others stay. */
export function forgetRecords(whose: Owner) {
  const archive = bridge()?.records;
  if (!archive) return;
  const content = archive.forget(whose === "computer" ? whose : checkedMark(archive).student);
  begin(writeContent(localStorage, content));
  everyValueChanged();
}

/**
 * Returns the mark once the archive has confirmed that the storage isn't outdated. Usually that happened before the page
 * began. Throws if the archive can't be read, or if a storage that was full before the archive existed has no room for a
 * mark.
 */
function checkedMark(archive: Archive) {
  if (mark && !mark.late) return mark;
  const found = restoreStorage(localStorage, archive.begin) as StorageMark;
  begin(found);
  everyValueChanged();
  return found;
}

function begin(stored: StorageMark | null) {
  mark = stored;
  mustCompare = stored?.unsaved === true;
  changed.clear();
  for (const key of Array.isArray(stored?.unsaved) ? stored.unsaved : []) changed.add(key);
  if (isSaveNeeded()) saveIn(SAVE_DELAY_MS);
}

const isSaveNeeded = () => mustCompare || changed.size > 0 || mark?.late !== undefined;

function noteChange(key: string) {
  if (!mark) return;
  const { late } = mark;
  if (!changed.has(key) || late?.includes(key) === false) {
    changed.add(key);
    late?.push(key);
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
    if (isSaveNeeded()) saveIn(nextDelayMs);
  }, delayMs);
}

async function save() {
  if (!mark) return;
  const archive = requireBridge().records;
  const { student } = checkedMark(archive);
  const receipt = mustCompare ? "incomplete" : await send({ isComplete: false });
  if (receipt === "stored") return;
  if (receipt === "incomplete") {
    const prints = fingerprints(storedValues());
    for (const key of await archive.compare("storage", student, prints)) changed.add(key);
    await send({ isComplete: true });
    mustCompare = false;
  } else if (mark) {
    // The next try joins these changes with the archive's newer values.
    mark.late = [...changed];
  }
  noteInStorage();
}

async function send(more: { isComplete: boolean }): Promise<Receipt> {
  const { changes, values } = takeChanges(more);
  const begun = mark;
  const archive = requireBridge().records;
  for (const value of values) {
    for (let at = 0; at < (value?.length ?? 0); at += PART_LENGTH) {
      await archive.part(value?.slice(at, at + PART_LENGTH) ?? "");
      // Another student has signed in meanwhile, which has archived everything.
      if (mark !== begun) return "stored";
    }
  }
  const receipt = await archive.save(changes);
  if (receipt !== "stored" || mark !== begun) return receipt;
  changes.keys.forEach(([, key], at) => {
    if (localStorage.getItem(key) === values[at]) changed.delete(key);
  });
  noteInStorage();
  return receipt;
}

/**
 * Returns the changes to archive, and raises the storage's revision first. If a power cut then loses the latest changes,
 * its revision is lower and the archive's values win.
 */
function takeChanges({ isComplete }: { isComplete: boolean }) {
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

/** All values that the archive should have. */
const storedValues = () =>
  Object.entries(localStorage).filter(([key, value]): boolean => key !== MARK_KEY && value !== LEFT_OUT);
