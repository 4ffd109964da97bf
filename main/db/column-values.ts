/** Turn values of packages and sync pages into column values. Absent, empty, zero and false all become the default. */

// The driver stores the number 2025 in a text column as "2025.0", so texts are made here.
export const text = (value: unknown, otherwise = "") => (value ? String(value) : otherwise);
export const textOrNull = (value: unknown) => (value ? String(value) : null);
export const json = (value: unknown) => JSON.stringify(value);
