/** Characters that finished tests may take of the page's storage. It holds 5.2 million, and all other work needs the rest. */
export const HISTORY_ROOM = 3_500_000;

/**
 * Writes as many of the results, which come newest first, as fit into their room and the storage takes. False
 * when it refuses even the newest alone.
 */
export function writeNewest<Result>(results: Result[], write: (newest: Result[]) => boolean) {
  // A whole examination is hundreds of thousands of characters long: each result is measured once only.
  const lengths = results.map((result) => JSON.stringify(result).length);
  let newest = results.slice(0, countWithin(HISTORY_ROOM, lengths));
  while (!write(newest)) {
    if (newest.length <= 1) return false;
    const length = lengths.slice(0, newest.length).reduce((sum, one) => sum + one);
    newest = newest.slice(0, countWithin(length * 0.8, lengths));
  }
  return true;
}

/** How many of the first ones fit together; at least one. */
function countWithin(room: number, lengths: number[]) {
  let left = room;
  let count = 0;
  for (const length of lengths) {
    left -= length;
    if (left < 0) break;
    count++;
  }
  return Math.max(1, count);
}
