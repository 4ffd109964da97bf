import { bridge } from "~/lib/bridge.ts";
import type { PlaceMark } from "../../../../../common/kept-storage.ts";
import type { VazuzevuBridge } from "../../../../../main/contract.ts";
import { keyOf, type StoredState, type Tables } from "./learning-tables.ts";
import type { Database, Transaction } from "./transaction.ts";

/*
 * Answers and places in lessons have a second copy in the main process too, and rest there while another
 * student is signed in. A mark among them says whose they are and whether the copy has them all. As answers
 * are only ever added, two sides that differ are simply laid together.
 */

const OWN = ["events", "state"] as const;
type OwnTable = (typeof OWN)[number];

interface Mark extends PlaceMark {
  /** Something has changed since the copy was last told. */
  isAhead: boolean;
}

const MARK_KEY = "kept";
const SAVE_DELAY_MS = 1000;
/** Records that travel together, so that nothing else has to wait for them. */
const PART = 500;

type SecondCopy = VazuzevuBridge["records"];

let mark: Mark | undefined;
/** By table and key: "events/e1". */
const changed = new Map<string, string>();
let isSaveDue = false;

/** Makes the records those of the student who is signed in, before anybody reads them. */
export async function withOwnRecords(database: Database) {
  const copy = bridge()?.records;
  if (!copy?.learning) return database;
  try {
    await layOut(database, copy);
  } catch (failure) {
    // The next page tries again.
    console.warn("The answers have no second copy:", failure);
  }
  return database;
}

async function layOut(database: Database, copy: SecondCopy) {
  const found = await database.run("readonly", ["state"], readMark);
  const { mark: expected, pieces } = await copy.learning(found?.isAhead ? null : (found ?? null));
  const isTheirs = !found?.student || found.student === expected.student;
  // Before they make way.
  if (found?.isAhead && !isTheirs) await send(copy, found, await database.run("readonly", [...OWN], textsIn));
  mark = { ...expected, isAhead: false };
  if (pieces) await database.run("readwrite", [...OWN], (records) => takeOver(records, pieces, isTheirs));
  if (changed.size > 0) saveLater(database, copy);
}

async function takeOver(records: Transaction, pieces: [name: string, text: string][], isTheirs: boolean) {
  const here = isTheirs ? new Map(await textsIn(records)) : new Map<string, string>();
  if (!isTheirs) for (const table of OWN) records.clear(table);
  for (const [name, text] of pieces) {
    const [table, record] = recordOf(name, text);
    const present = here.get(name);
    if (present !== undefined && !isNewer(record, recordOf(name, present)[1])) continue;
    records.put(table, record);
    here.delete(name);
  }
  const kept = new Map(pieces);
  for (const [name, text] of here) if (kept.get(name) !== text) changed.set(name, text);
  writeMark(records, { isAhead: changed.size > 0 });
}

/** Answers don't change; of two places in a lesson the later one holds. */
const isNewer = (one: Tables[OwnTable], other: Tables[OwnTable]) =>
  "updatedAt" in one && "updatedAt" in other && one.updatedAt > other.updatedAt;

/** Inside the transaction of a change, so that no change can go without its note. */
export function noteAhead(records: Transaction) {
  if (mark && !mark.isAhead) writeMark(records, { isAhead: true });
}

export function copyLater(database: Database, records: [table: OwnTable, record: Tables[OwnTable]][]) {
  const copy = bridge()?.records;
  if (!mark || !copy) return;
  for (const [table, record] of records) changed.set(nameOf(table, record), JSON.stringify(record));
  saveLater(database, copy);
}

function saveLater(database: Database, copy: SecondCopy) {
  if (isSaveDue) return;
  isSaveDue = true;
  setTimeout(async () => {
    await save(database, copy).catch(() => {});
    isSaveDue = false;
    if (changed.size > 0) saveLater(database, copy);
  }, SAVE_DELAY_MS);
}

async function save(database: Database, copy: SecondCopy) {
  if (!mark) return;
  const begun = [...changed];
  const next = { ...mark, revision: mark.revision + 1 };
  await send(copy, next, begun);
  for (const [name, text] of begun) if (changed.get(name) === text) changed.delete(name);
  mark = next;
  await database.run("readwrite", ["state"], async (records) =>
    writeMark(records, { isAhead: changed.size > 0 }),
  );
}

async function send(copy: SecondCopy, { student, revision }: PlaceMark, texts: [string, string][]) {
  for (let from = 0; from < texts.length; from += PART) {
    await copy.saveLearning({ student, revision }, texts.slice(from, from + PART));
  }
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
  const texts: [name: string, text: string][] = [];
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
