import { isRecord } from "./is-record.ts";

/**
 * Joins two versions of a stored value that were changed apart: lists and dictionaries get the entries of both. Anything
 * else, such as a setting, can't be joined; there the later version stays.
 */
export function joinTexts(earlier: string, later: string) {
  try {
    return JSON.stringify(join(JSON.parse(earlier), JSON.parse(later)));
  } catch {
    // A plain text.
    return later;
  }
}

function join(earlier: unknown, later: unknown) {
  if (Array.isArray(earlier) && Array.isArray(later)) {
    const before = new Set(earlier.map(nameOf));
    const after = new Map(later.map((entry) => [nameOf(entry), entry]));
    // New entries come first, as test results are stored newest first.
    const added = later.filter((entry) => !before.has(nameOf(entry)));
    return [...added, ...earlier.map((entry) => latest(entry, after.get(nameOf(entry)) ?? entry))];
  }
  if (!isDictionary(earlier) || !isDictionary(later)) return latest(earlier, later);
  const joined = Object.entries(later).map(([name, entry]) => [name, latest(earlier[name], entry)]);
  return { ...earlier, ...Object.fromEntries(joined) };
}

const nameOf = (entry: unknown) => (isRecord(entry) && entry.id ? entry.id : JSON.stringify(entry));

/** True for records or numbers by name. An object with other values, such as a running test, is one record. */
const isDictionary = (value: unknown): value is Record<string, unknown> =>
  isRecord(value) &&
  ["object", "number"].some((type) => Object.values(value).every((entry) => typeof entry === type));

const latest = (earlier: unknown, later: unknown) => (timeOf(earlier) > timeOf(later) ? earlier : later);

const timeOf = (value: unknown) => (isRecord(value) ? (value.updatedAt as number | string) : "");
