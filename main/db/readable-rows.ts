import { isDamage } from "./damage.ts";
import type { Database } from "./sqlite.ts";

/** Returns all rows that can be read, in the order of their `rowid`. Skips the damaged parts of the file. */
export function* readableRows<Row>(db: Database, columns: string, from: string) {
  // A new statement for each try: Node.js 24 throws the same error again if a failed one is reused.
  const rowsFrom = (rowid: number) =>
    db
      .prepare(`SELECT rowid AS at, ${columns} ${from} AND rowid >= ? ORDER BY rowid`)
      .iterate(rowid) as Iterable<Row & { at: number }>;
  const isReadable = (rowid: number) =>
    unlessDamaged(() => {
      for (const _row of rowsFrom(rowid)) break;
      return true;
    }) ?? false;

  let next = 1;
  while (next < BEYOND_ANY) {
    try {
      for (const row of rowsFrom(next)) {
        yield row;
        next = row.at + 1;
      }
      return;
    } catch (failure) {
      if (!isDamage(failure)) throw failure;
    }
    next = endOfDamage(next, isReadable);
  }
}

const BEYOND_ANY = 2 ** 40;

/** Returns the first readable position after the given one, found in steps that double and then halve. */
function endOfDamage(from: number, isReadable: (rowid: number) => boolean) {
  let step = 1;
  while (step < BEYOND_ANY && !isReadable(from + step)) step *= 2;
  let end = from + step;
  while (step > 1) {
    step /= 2;
    if (isReadable(end - step)) end -= step;
  }
  return end;
}

/** Returns undefined if the file is damaged there. */
export function unlessDamaged<Result>(read: () => Result) {
  try {
    return read();
  } catch (failure) {
    if (isDamage(failure)) return;
    throw failure;
  }
}
