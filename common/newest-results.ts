/** Characters that finished tests may take of the page's storage. It holds 5.2 million, and all other work needs the rest. */
export const HISTORY_ROOM = 3_500_000;

/**
 * Writes as many of the results, which come newest first, as fit into their room and the storage takes. False
 * when it refuses even the newest alone.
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

/** Measures while they are asked for: a whole examination is hundreds of thousands of characters long. */
function* lengthsOf(results: unknown[]) {
  for (const result of results) yield JSON.stringify(result).length;
}

/** The first ones, as far as they fit together; at least one. */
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
