import { archiveSoon, noteAhead } from "./archived-answers.ts";
import { keyOf, type StoredEvent, type StoredState, type TableName, type Tables } from "./learning-tables.ts";
import { database } from "./open-database.ts";
import type { Transaction, Work } from "./transaction.ts";

export const reading = async <Result>(tables: TableName[], work: Work<Result>) =>
  (await database()).run("readonly", tables, work);

/** All of the work is stored, or nothing of it. */
export async function writing<Result>(tables: TableName[], work: Work<Result>) {
  const changes: Change[] = [];
  const opened = await database();
  const result = await opened.run(
    "readwrite",
    [...new Set([...tables, "state" as const])],
    async (records) => {
      const result = await work(noting(changes, records));
      if (changes.some(isStudents)) noteAhead(records);
      return result;
    },
  );
  archiveSoon(
    opened,
    changes.filter(isStudents).map(({ table, record }) => [table, record]),
  );
  await Promise.all([...lists.values()].map((list) => follow(list, changes)));
  return result;
}

/**
 * Every record whose key has this beginning, in ascending order. Years of answers take longer to read than a
 * click may, so a list is read once a page load and then follows what is written. All readers share it, and it
 * is the same list until something in it changes: change a copy.
 */
export async function allOf<Name extends TableName>(table: Name, beginning = "") {
  const name = `${table} ${beginning}`;
  const list: List = lists.get(name) ?? { table, beginning, records: readInParts(table, beginning) };
  lists.set(name, list);
  try {
    const records = await list.records;
    list.inOrder ??= [...records]
      .sort(([one], [other]) => (one < other ? -1 : 1))
      .map(([, record]) => record);
    return list.inOrder as Tables[Name][];
  } catch (error) {
    lists.delete(name);
    throw error;
  }
}

interface List {
  table: TableName;
  beginning: string;
  records: Promise<Map<string, Tables[TableName]>>;
  inOrder?: Tables[TableName][];
}

const lists = new Map<string, List>();

/** So many are read without the window standing still, also on a slow computer. */
const PARTS: Record<TableName, number> = { docs: 40, events: 4000, state: 4000 };

async function readInParts(table: TableName, beginning: string) {
  const records = new Map<string, Tables[TableName]>();
  const limit = PARTS[table];
  let after: string | undefined;
  do {
    const range = { beginning, after, limit };
    const part = await reading([table], (transaction) => transaction.all(table, range));
    for (const record of part) records.set(keyOf(table, record), record);
    const last = part.length === limit ? part.at(-1) : undefined;
    after = last && keyOf(table, last);
  } while (after !== undefined);
  return records;
}

/** A change without a key clears the table, one without a record removes what stood under the key. */
interface Change {
  table: TableName;
  key?: string;
  record?: Tables[TableName];
}

/** Downloaded documents are everybody's, and nothing else is ever taken away but with all the rest. */
const isStudents = (
  change: Change,
): change is Change & { table: "events" | "state"; record: StoredEvent | StoredState } =>
  change.table !== "docs" && change.record !== undefined;

const noting = (changes: Change[], transaction: Transaction): Transaction => ({
  ...transaction,
  put(table, record) {
    transaction.put(table, record);
    changes.push({ table, key: keyOf(table, record), record });
  },
  remove(table, key) {
    transaction.remove(table, key);
    changes.push({ table, key });
  },
  clear(table) {
    transaction.clear(table);
    changes.push({ table });
  },
});

/** Also for a list that is still being read: what it has met already is only said once more. */
async function follow(list: List, changes: Change[]) {
  const { table, beginning } = list;
  const own = changes.filter(
    (change) => change.table === table && (change.key ?? beginning).startsWith(beginning),
  );
  if (own.length === 0) return;
  const records = await list.records.catch(() => new Map());
  for (const { key, record } of own) {
    if (key === undefined) records.clear();
    else if (record) records.set(key, structuredClone(record));
    else records.delete(key);
  }
  list.inOrder = undefined;
}
