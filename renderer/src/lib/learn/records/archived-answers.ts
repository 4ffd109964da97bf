import { fingerprints, type NamedText, type PlaceMark } from "#common/kept-storage.ts";
import { bridge } from "~/lib/bridge.ts";
import { presentStudent } from "~/lib/storage/archived-storage.ts";
import type { VazuzevuBridge } from "../../../../../main/contract.ts";
import { keyOf, type StoredState, type Tables } from "./learning-tables.ts";
import type { Database, Transaction } from "./transaction.ts";

/*
 * Answers and places in lessons are archived by the main process a moment after each change. A mark among them
 * says whose they are: before anybody reads them, they make way for those of the student who is present.
 */

const OWN = ["events", "state"] as const;
type OwnTable = (typeof OWN)[number];

interface Mark extends PlaceMark {
  /** Something has changed since the archive was last told. */
  isAhead: boolean;
}

const MARK_KEY = "kept";
const SAVE_DELAY_MS = 1000;
/** After a failure, as on a full disk. */
const RETRY_DELAY_MS = 10_000;
/** Records that travel together, so that nothing else has to wait for them. */
const PART = 500;

type Archive = VazuzevuBridge["records"];

let mark: Mark | undefined;
/** By table and key: "events/e1". */
const changed = new Map<string, string>();
let isSaveDue = false;

/** Fails while the store still holds another student's records, as on a full disk: nobody else may read them. */
export async function withOwnRecords(database: Database) {
  const archive = bridge()?.records;
  const student = presentStudent();
  if (!archive?.learning || student === undefined) return database;
  const found = await database.run("readonly", ["state"], readMark);
  try {
    await layOut(database, archive, student, found);
  } catch (failure) {
    if (found?.student && found.student !== student) throw failure;
    // The next page tries again.
    console.warn("The answers are not archived:", failure);
  }
  return database;
}

async function layOut(database: Database, archive: Archive, student: string, found?: Mark) {
  // Version 1.0 did not always say whose they were.
  const here = { student: found?.student || student, revision: found?.revision ?? 0 };
  const isSetBack = (await archive.learning(here)) !== null;
  if (found?.student === student && !isSetBack) {
    mark = found;
    if (!found.isAhead) return;
    for (const [name, text] of await lacking(database, archive, student)) changed.set(name, text);
    return saveIn(SAVE_DELAY_MS, database, archive);
  }
  // All that is here: older versions of the application noted no changes.
  if (!isSetBack) await send(archive, next(here), await lacking(database, archive, here.student), true);
  const archived = await archive.learning({ student, revision: -1 });
  mark = { student, revision: archived?.revision ?? 0, isAhead: false };
  await database.run("readwrite", [...OWN], async (records) => {
    for (const table of OWN) records.clear(table);
    for (const [name, text] of archived?.records ?? []) records.put(...recordOf(name, text));
    writeMark(records, {});
  });
}

/** The records that the archive hasn't got as they are here. */
async function lacking(database: Database, archive: Archive, student: string) {
  const texts = await database.run("readonly", [...OWN], textsIn);
  const names = new Set(await archive.compare("learning", student, fingerprints(texts)));
  return texts.filter(([name]) => names.has(name));
}

/** Inside the transaction of a change, so that no change can go without its note. */
export function noteAhead(records: Transaction) {
  if (mark && !mark.isAhead) writeMark(records, { isAhead: true });
}

export function archiveSoon(database: Database, records: [table: OwnTable, record: Tables[OwnTable]][]) {
  const archive = bridge()?.records;
  if (!mark || !archive) return;
  for (const [table, record] of records) changed.set(nameOf(table, record), JSON.stringify(record));
  saveIn(SAVE_DELAY_MS, database, archive);
}

function saveIn(delayMs: number, database: Database, archive: Archive) {
  if (isSaveDue) return;
  isSaveDue = true;
  setTimeout(async () => {
    const nextDelayMs = await save(database, archive).then(
      () => SAVE_DELAY_MS,
      () => RETRY_DELAY_MS,
    );
    isSaveDue = false;
    if (changed.size > 0) saveIn(nextDelayMs, database, archive);
  }, delayMs);
}

async function save(database: Database, archive: Archive) {
  if (!mark) return;
  const begun = [...changed];
  const now = next(mark);
  // First here: should a power cut take the latest changes, the store has the lower revision.
  await database.run("readwrite", ["state"], async (records) =>
    writeMark(records, { ...now, isAhead: true }),
  );
  if (!(await send(archive, now, begun, false)))
    await send(archive, now, await lacking(database, archive, now.student), true);
  for (const [name, text] of begun) if (changed.get(name) === text) changed.delete(name);
  if (changed.size > 0) return;
  await database.run("readwrite", ["state"], async (records) => writeMark(records, { isAhead: false }));
}

const next = ({ student, revision }: PlaceMark): PlaceMark => ({ student, revision: revision + 1 });

/** False when the archive lacks more than these, as after damage. */
async function send(archive: Archive, mark: PlaceMark, texts: NamedText[], isComplete: boolean) {
  for (let from = 0; from < texts.length; from += PART) {
    const isTaken = await archive.saveLearning(mark, texts.slice(from, from + PART), isComplete);
    if (!isTaken) return false;
  }
  return true;
}

async function readMark(records: Transaction) {
  return (await records.get("state", MARK_KEY))?.body as Mark | undefined;
}

function writeMark(records: Transaction, change: Partial<Mark>) {
  if (!mark) return;
  mark = { ...mark, ...change };
  records.put("state", { key: MARK_KEY, body: mark, updatedAt: 0, synced: true } satisfies StoredState);
}

async function textsIn(records: Transaction) {
  const texts: NamedText[] = [];
  for (const table of OWN) {
    for (const record of await records.all(table)) {
      if (keyOf(table, record) !== MARK_KEY) texts.push([nameOf(table, record), JSON.stringify(record)]);
    }
  }
  return texts;
}

const nameOf = (table: OwnTable, record: Tables[OwnTable]) => `${table}/${keyOf(table, record)}`;

const recordOf = (name: string, text: string) =>
  [name.slice(0, name.indexOf("/")) as OwnTable, JSON.parse(text) as Tables[OwnTable]] as const;
