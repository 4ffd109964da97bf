import { isRecord } from "#common/is-record.ts";
import { LEFT_OUT } from "#common/kept-storage.ts";
import { tell } from "../tell.ts";

/**
 * Whose a value is. What is the student's own rests when somebody else signs in on this computer, and comes
 * back with them; the computer's stays for everybody; the window's is gone with the window.
 */
type Whose = "student" | "computer" | "window";

/**
 * What the pages keep in the browser's storage. Each key has one row in a table like `stored`; everything
 * else reads and writes through it, so a damaged or missing value reads the same everywhere.
 */
export interface Stored<T> {
  readonly key: string;
  /** The stored value, or the fallback when there is none or it cannot be read. All readers share it: change a copy. */
  read(): T;
  /** False when the storage refused the value (it is full): say so where work would be lost. */
  write(value: T): boolean;
  /** For caches and conveniences, and for what no screen can wait for. The first refusal is told the student. */
  keep(value: T): void;
  remove(): void;
  /** Something is stored that can't be read. */
  isDamaged(): boolean;
  /** Tells whenever the value is written or removed. Answers a function that ends the telling. */
  onChange(listener: () => void): () => void;
}

/** Each key's one row, however often it is asked for: who follows a value compares it with the one before. */
const rows = new Map<string, Row<unknown>>();

interface Row<T> extends Stored<T> {
  whose: Whose;
  tell(): void;
}

/** Hears of each key of local storage just before its value changes. */
let beforeChange: (key: string) => void = () => {};

export function watchStorage(listener: typeof beforeChange) {
  beforeChange = listener;
}

/** A key without a row is an older version's, or will get its row when a page asks for it. */
export const whoseIs = (key: string): Whose =>
  rows.get(key)?.whose ??
  (computersKeys.some((beginning) => key.startsWith(beginning)) ? "computer" : "student");

const computersKeys: string[] = [];

/** Keys of the computer's own that begin alike: they are known for its own before a page asks for one of them. */
export function computersOwn<T>(beginning: string, row: (key: string) => Stored<T>) {
  computersKeys.push(beginning);
  return (name: string) => row(beginning + name);
}

/** For when any value may be another one: a backup was restored, another student's records were taken up. */
export function everyValueChanged() {
  for (const row of rows.values()) row.tell();
}

/** Stores texts as they are, all of them or none: for what was stored before, on this or another computer. */
export function writeTogether(texts: Map<string, string>) {
  for (const key of texts.keys()) if (isWorkDamaged(key) && !putAside(key)) return false;
  const before = [...texts.keys()].map((key) => [key, localStorage.getItem(key)] as const);
  try {
    for (const [key, text] of texts) {
      beforeChange(key);
      localStorage.setItem(key, text);
    }
  } catch {
    // First what is new makes way, so that the old values find their room again.
    for (const [key] of before) localStorage.removeItem(key);
    for (const [key, text] of before) if (text !== null) localStorage.setItem(key, text);
    return false;
  }
  everyValueChanged();
  return true;
}

// Another window of the application writes to the same storage.
window.addEventListener("storage", ({ key }) => (key === null ? everyValueChanged() : rows.get(key)?.tell()));

/** Where damaged values wait for somebody who can mend them. */
const ASIDE = "vazuzevu_damaged_";

/**
 * A student's work that can't be read is still there, and what they do next must not be written over it. Only
 * the computer's own values can be had again from the server.
 */
function isWorkDamaged(key: string) {
  const row = rows.get(key);
  if (row) return row.whose === "student" && row.isDamaged();
  // Of a subject that no page has asked for yet. All of these are JSON.
  return parsed(localStorage.getItem(key) || "null") === undefined;
}

/**
 * True if the student's value is only in the archive, because it had no room here at the sign-in. Writing a new one
 * would replace it there. Each page load tries to bring it back. Plain texts may really be empty.
 */
const isLeftOut = (key: string) => localStorage.getItem(key) === LEFT_OUT && !plainTexts.has(key);

const plainTexts = new Set<string>();

function putAside(key: string) {
  const text = localStorage.getItem(key) ?? "";
  const aside = `${ASIDE}${key}_${Date.now()}`;
  beforeChange(key);
  beforeChange(aside);
  // Both at once may have no room.
  localStorage.removeItem(key);
  try {
    localStorage.setItem(aside, text);
  } catch {
    localStorage.setItem(key, text);
    return false;
  }
  console.warn(`${key} can't be read and is kept as ${aside}.`);
  return true;
}

/** Leaves the room of damaged values to something that needs it more. False when there are none. */
export function giveUpDamaged() {
  const damaged = Object.keys(localStorage).filter((key) => key.startsWith(ASIDE));
  for (const key of damaged) {
    beforeChange(key);
    localStorage.removeItem(key);
  }
  return damaged.length > 0;
}

/**
 * A JSON value that is one whole; lists and dictionaries have rows of their own kind. `isUsable` is asked where
 * the wrong kind of value would break its readers.
 */
export const record = <T>(
  whose: Whose,
  key: string,
  fallback: T extends readonly unknown[] ? never : T,
  isUsable: (value: unknown) => boolean = isRecord,
): Stored<T> => json<T>(whose, key, fallback, (value) => (isUsable(value) ? (value as T) : undefined));

/**
 * A list whose entries many screens read. Those that are not sound are left out, so that one damaged entry
 * doesn't take the others, or a whole page, along.
 */
export const list = <Entry>(
  whose: Whose,
  key: string,
  isSound: (entry: unknown) => boolean,
  tidy = (entries: Entry[]) => entries,
): Stored<Entry[]> =>
  json(whose, key, [], (value) => (Array.isArray(value) ? tidy(value.filter(isSound)) : undefined));

/** The same for entries that each have a name. `missing` is read where there is no dictionary. */
export const dictionary = <Entry, Missing = Record<string, Entry>>(
  whose: Whose,
  key: string,
  isSound: (entry: unknown) => boolean,
  missing = {} as Missing,
): Stored<Record<string, Entry> | Missing> =>
  json(whose, key, missing as Record<string, Entry> | Missing, (value) =>
    isRecord(value)
      ? (Object.fromEntries(Object.entries(value).filter(([, entry]) => isSound(entry))) as Record<
          string,
          Entry
        >)
      : undefined,
  );

/** A plain text, stored as it is and not as JSON. */
export function plainText(whose: Whose, key: string, fallback = ""): Stored<string> {
  plainTexts.add(key);
  return stored(whose, key, fallback, String, (text) => text);
}

/** `taken` answers undefined for a value that can't be one of ours. */
function json<T>(whose: Whose, key: string, fallback: T, taken: (value: unknown) => T | undefined) {
  // Many parts of a page ask for the test history, which can be millions of characters long.
  let last: { text: string; value: T | undefined } | undefined;
  return stored(whose, key, fallback, JSON.stringify, (text) => {
    // Who changes it in place is told at once, and not who reads it next.
    if (text !== last?.text) {
      const value = parsed(text);
      last = { text, value: Object.freeze(value === null ? fallback : taken(value)) };
    }
    return last.value;
  });
}

/** Undefined for a text that isn't JSON. */
function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function stored<T>(
  whose: Whose,
  key: string,
  fallback: T,
  toText: (value: T) => string,
  fromText: (text: string) => T | undefined,
): Stored<T> {
  const known = rows.get(key);
  if (known) return known as Stored<T>;

  const place = whose === "window" ? "sessionStorage" : "localStorage";
  const listeners = new Set<() => void>();
  const tell = () => {
    for (const listener of [...listeners]) listener();
  };
  const write = (value: T) => {
    try {
      const text = toText(value);
      if (whose !== "window") {
        if (whose === "student" && isLeftOut(key)) return false;
        if (isWorkDamaged(key) && !putAside(key)) return false;
        beforeChange(key);
      }
      window[place].setItem(key, text);
    } catch {
      return false;
    }
    tell();
    return true;
  };
  /** Undefined when it can't be read, and the fallback when there is nothing. */
  const valueHere = () => {
    const text = window[place].getItem(key);
    return text ? fromText(text) : fallback;
  };
  const row: Row<T> = {
    key,
    whose,
    read() {
      try {
        const value = valueHere();
        return value === undefined ? fallback : value;
      } catch {
        // Storage that cannot be reached holds nothing.
        return fallback;
      }
    },
    write,
    keep(value) {
      if (!write(value)) tellOfFullStorage();
    },
    isDamaged: () => valueHere() === undefined,
    remove() {
      try {
        if (whose !== "window" && window[place].getItem(key) !== null) beforeChange(key);
        window[place].removeItem(key);
      } catch {
        // Storage that cannot be reached holds nothing either.
      }
      tell();
    },
    onChange(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    tell,
  };
  rows.set(key, row);
  return row;
}

let isFullStorageTold = false;

/** Once a page: the student can't do much about it, but must not find out by what is missing one day. */
function tellOfFullStorage() {
  if (isFullStorageTold) return;
  isFullStorageTold = true;
  tell.warning("Some of your progress can't be stored: the storage Vazuzevu uses here is full.");
}

/** With a sentence for the student. */
export class NotStored extends Error {}

/** For what must not go missing unnoticed: a refused value ends the work that needed it. */
export function assertStored(isStored: boolean, what: string) {
  if (!isStored) throw new NotStored(`${what} cannot be stored on this computer.`);
}
