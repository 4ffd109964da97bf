/** Limit in characters for finished tests in local storage, which holds 5.2 million; other work needs the rest. */
export const HISTORY_ROOM = 3_500_000;

/**
 * Writes as many of the newest results as fit into the limit and the storage. `results` are newest first. Returns false
 * if there isn't even room for one.
 */
export function writeNewest<Result>(results: Result[], write: (newest: Result[]) => boolean) {
  let lengths = within(HISTORY_ROOM, lengthsOf(results));
  while (!write(results.slice(0, lengths.length))) {
    if (lengths.length <= 1) return false;
    const length = lengths.reduce((sum, one) => sum + one);
    lengths = within(length * 0.8, lengths);
  }
  return true;
}

/** Yields the length of each result. Lazy, as a whole examination has hundreds of thousands of characters. */
function* lengthsOf(results: unknown[]) {
  for (const result of results) yield JSON.stringify(result).length;
}

/** Returns how many of the first ones fit together, at least 1. */
function within(room: number, lengths: Iterable<number>) {
  const fitting: number[] = [];
  let left = room;
  for (const length of lengths) {
    left -= length;
    if (left < 0 && fitting.length > 0) break;
    fitting.push(length);
  }
  return fitting;
}
