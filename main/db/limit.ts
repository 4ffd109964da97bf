/** Parses a limit from a page: a number or a text. Zero and anything unparsable give the default. */
export function readLimit(limit: unknown, otherwise: number) {
  const read = Number.parseInt(String(limit), 10) || otherwise;
  // The database refuses numbers that are too large for it.
  return Math.min(read, Number.MAX_SAFE_INTEGER);
}
