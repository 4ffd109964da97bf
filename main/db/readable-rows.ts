import { isDamage } from "./damage.ts";
import type { Database } from "./sqlite.ts";

/**
 * Returns all rows that can be read, and skips the damaged parts of the file. They come in the order of their `rowid`, unless
 * a page has an earlier content: then rows may be out of order or repeated.
 */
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
  let skipped = 0;
  while (next < BEYOND_ANY) {
    const from = next;
    try {
      for (const row of rowsFrom(from)) {
        yield row;
        next = Math.max(next, row.at + 1);
      }
      return;
    } catch (failure) {
      if (!isDamage(failure)) throw failure;
    }
    // Doubled while only repeated rows are found, or this would take as many steps as there are rows.
    skipped = next > from ? 0 : 2 * skipped + 1;
    next = endOfDamage(next + skipped, isReadable);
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
