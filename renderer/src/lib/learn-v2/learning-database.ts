import { type IDBPDatabase, openDB, unwrap } from "idb";
import type { LearnerEvent } from "#common/learn/learner-records.ts";

/** A document as it was downloaded. */
export interface StoredDoc {
  id: string;
  kind: DocKind;
  /** The subject's slug; "_" for what belongs to none. */
  subject: string;
  version: number;
  hash: string;
  body: unknown;
  updatedAt: string;
}

export type DocKind = "manifest" | "lesson" | "reading" | "card" | "syllabus";

export interface StoredEvent {
  id: string;
  body: LearnerEvent;
  at: number;
  /** The server has it, or will never take it. */
  synced: boolean;
}

export interface StoredState {
  key: string;
  body: unknown;
  /** The newer of two values wins, on whichever computer it was made. */
  updatedAt: number;
  synced: boolean;
}

interface Tables {
  docs: StoredDoc;
  events: StoredEvent;
  state: StoredState;
}

type TableName = keyof Tables;

/** What can be done inside a transaction. Whether a change is stored shows when the whole transaction is. */
export interface Records {
  get<Name extends TableName>(table: Name, key: string): Promise<Tables[Name] | undefined>;
  /** In ascending order of their keys; with a beginning only those whose key has it. */
  all<Name extends TableName>(table: Name, beginning?: string): Promise<Tables[Name][]>;
  put<Name extends TableName>(table: Name, key: string, record: Tables[Name]): void;
  remove(table: TableName, key: string): void;
  clear(table: TableName): void;
}

interface LearningDatabase {
  run<Result>(mode: Mode, tables: TableName[], work: Work<Result>): Promise<Result>;
}

/** It may wait for its records only: a transaction ends as soon as nothing is asked of it. */
type Work<Result> = (records: Records) => Promise<Result>;
type Mode = "readonly" | "readwrite";

const TABLES: TableName[] = ["docs", "events", "state"];

export const reading = async <Result>(tables: TableName[], work: Work<Result>) =>
  (await database()).run("readonly", tables, work);

/** All of the work is stored, or nothing of it. */
export const writing = async <Result>(tables: TableName[], work: Work<Result>) =>
  (await database()).run("readwrite", tables, work);

let opening: Promise<LearningDatabase> | undefined;

/** Where the browser keeps nothing, lessons work all the same; what they leave lasts as long as the page. */
function database() {
  opening ??= openOnDisk().catch(inMemory);
  return opening;
}

function openOnDisk() {
  return new Promise<LearningDatabase>((done, fail) => {
    openDB("vazuzevu-x", 1, {
      upgrade(stored) {
        for (const table of TABLES)
          if (!stored.objectStoreNames.contains(table)) stored.createObjectStore(table);
      },
      blocked: fail,
    }).then((stored) => done(onDisk(stored)), fail);
  });
}

const onDisk = (stored: IDBPDatabase): LearningDatabase => ({
  async run(mode, tables, work) {
    const transaction = stored.transaction(tables, mode);
    const isStored = transaction.done;
    // Work that fails says so itself.
    isStored.catch(() => {});
    const table = (name: TableName) => transaction.objectStore(name);
    // Bare, as a promise for each of ten thousand answers takes longer than storing them.
    const changing = (name: TableName) => unwrap(table(name)) as IDBObjectStore;
    const result = await work({
      get: (name, key) => table(name).get(key),
      all: (name, beginning = "") => table(name).getAll(IDBKeyRange.bound(beginning, `${beginning}\uffff`)),
      put: (name, key, record) => void changing(name).put(record, key),
      remove: (name, key) => void changing(name).delete(key),
      clear: (name) => void changing(name).clear(),
    }).catch((error) => {
      transaction.abort();
      throw error;
    });
    await isStored;
    return result;
  },
});

function inMemory(): LearningDatabase {
  const tables = { docs: new Map(), events: new Map(), state: new Map() };
  const records: Records = {
    get: async (name, key) => structuredClone(tables[name].get(key)),
    async all(name, beginning = "") {
      const keys = [...tables[name].keys()].filter((key) => key.startsWith(beginning)).sort();
      return keys.map((key) => structuredClone(tables[name].get(key)));
    },
    put: (name, key, record) => void tables[name].set(key, structuredClone(record)),
    remove: (name, key) => void tables[name].delete(key),
    clear: (name) => tables[name].clear(),
  };
  let last: Promise<unknown> = Promise.resolve();
  return {
    run(_mode, _tables, work) {
      const result = last.then(() => work(records));
      last = result.catch(() => {});
      return result;
    },
  };
}
