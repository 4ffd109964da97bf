/** SQLite stores whole numbers beyond 2^53, but Node.js then throws whenever their row is read. */
export const isReadableNumber = (value: unknown) => !(Math.abs(Number(value)) > Number.MAX_SAFE_INTEGER);
