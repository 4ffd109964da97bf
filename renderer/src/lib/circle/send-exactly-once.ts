import { DAY_MS } from "#common/calendar-days.ts";
import { isResponseLost, isTimedOut } from "./failures.ts";

/** A sending whose response may never come. It is stored with the draft, and only counts for the same words. */
export interface Unconfirmed {
  words: string;
  /** Ids of the items that existed before, which may look the same. */
  known: string[];
  /** Older items existed before, too. Only used if the ids couldn't be loaded; otherwise 0. */
  since: number;
}

/** An item on the server. */
export interface SentItem {
  id: string;
  createdAt?: string;
  /** The number of replies. */
  comments?: number;
}

interface Sending {
  /** Everything that makes the item what it is, also its place. */
  words: unknown;
  unconfirmed?: Unconfirmed | null;
  /** Called before sending. The value must be dropped when the words are changed or sent. */
  remember: (sending: Unconfirmed) => void;
  /** Returns the ids of existing items. The item is sent even if this fails. */
  known: () => string[] | Promise<string[]>;
  /** Resolves to the new item's id, if the server returns it. */
  send: () => Promise<string | undefined>;
  /** Loads the student's items that look the same as the sent one. */
  alike: () => Promise<SentItem[]>;
  /** Deletes a copy. Without it, copies stay, and the id of the first one is returned. */
  remove?: (id: string) => Promise<unknown>;
}

/** Sendings without a response yet, by their words. */
const underWay = new Map<string, Promise<string | undefined>>();

/**
 * Sends an item without duplicates, and resolves to its id. If the response is lost, the server may still have stored the
 * item, so it is looked for there before reporting an error and before sending again. A time-out ends the try, so that
 * the student doesn't wait for another one.
 */
export function sendExactlyOnce(sending: Sending) {
  const words = JSON.stringify(sending.words);
  // The student may leave the page before the response, and send the draft again.
  const sent = underWay.get(words) ?? sendOrFind(sending, words).finally(() => underWay.delete(words));
  underWay.set(words, sent);
  return sent;
}

async function sendOrFind(sending: Sending, words: string) {
  const startedAt = performance.now();
  const { unconfirmed, remember, send, alike, remove } = sending;
  const isRetry = unconfirmed?.words === words;
  const before = isRetry ? unconfirmed : { words, ...(await itemsBefore(sending.known)) };
  const arrived = async () => newItems(await alike(), before);

  let id = isRetry ? (await arrived()).at(-1)?.id : undefined;
  if (!id) {
    remember(before);
    try {
      id = await send();
    } catch (failure) {
      if (!isResponseLost(failure) || isTimedOut(failure)) throw failure;
      id = (await arrived().catch(() => [])).at(-1)?.id;
      if (!id) throw failure;
    }
  }
  // If a used connection breaks before the response, the browser sends the request again without telling the page.
  // Without the ids of earlier items, copies can't be recognised.
  if (before.since > 0) return id;
  if (!remove) return (await arrived().catch(() => []))[0]?.id ?? id;
  const maxAgeMs = isRetry ? COPIED_WITHIN_MS : performance.now() - startedAt + CLOCK_ERROR_MS;
  // In the background, as the student needn't wait for it.
  void removeCopies(arrived, remove, maxAgeMs, id).catch(() => {});
  return id;
}

async function itemsBefore(known: Sending["known"]) {
  try {
    return { known: await known(), since: 0 };
  } catch (failure) {
    if (isTimedOut(failure)) throw failure;
    // Without ids only the age is left. Students rarely post the same twice a day, but a weekly poll is usual.
    return { known: [], since: Date.now() - DAY_MS };
  }
}

/** Oldest first. */
const newItems = (items: SentItem[], { known, since }: Unconfirmed) =>
  items
    .filter(({ id, createdAt = "" }) => !known.includes(id) && !(Date.parse(createdAt) < since))
    .sort((one, other) => (one.createdAt ?? "").localeCompare(other.createdAt ?? ""));

const COPIED_WITHIN_MS = 60_000;
/** The server's times may be inexact. */
const CLOCK_ERROR_MS = 1000;

/**
 * Removes the copies of an item, by default of the last one. Deleting a wrong item would be worse than keeping a copy:
 * - Copies are at most as much older as the sending took, so the same words from a moment before stay.
 * - Later items stay, because two windows that send the same words would delete each other's.
 * - Items with replies stay, because these would be deleted, too.
 */
async function removeCopies(
  arrived: () => Promise<SentItem[]>,
  remove: (id: string) => Promise<unknown>,
  maxAgeMs: number,
  sentId?: string,
) {
  const items = await arrived();
  const place = sentId ? items.findIndex(({ id }) => id === sentId) : items.length - 1;
  const sentAt = Date.parse(items[place]?.createdAt ?? "");
  // By position, as two items with the same time would otherwise count as each other's copies.
  for (const { id, createdAt = "", comments = 0 } of items.slice(0, Math.max(place, 0))) {
    const isCopy = sentAt - Date.parse(createdAt) <= Math.min(maxAgeMs, COPIED_WITHIN_MS);
    if (isCopy && comments === 0) await remove(id);
  }
}
