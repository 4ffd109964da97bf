import { isRecord } from "#common/is-record.ts";
import { events } from "../events.ts";
import { currentAccount } from "../session/session.ts";
import { singleFlight } from "../single-flight.ts";
import type { Stored } from "./storage.ts";

/**
 * What to do after a failed request. "stop" also skips the items after this one; only "retry" uses up one of the
 * item's tries.
 */
type AfterFailure = "drop" | "keep" | "retry" | "stop";

/** Actions by HTTP status, 0 for no response. `server` stands for all 5xx, `refused` for all others. */
interface StatusTable {
  readonly [status: number]: AfterFailure;
  readonly server: AfterFailure;
  readonly refused: AfterFailure;
}

/** Items in local storage that wait until the server has accepted them. */
export interface Outbox<Item> {
  stored: Stored<Item[]>;
  /** Maximum number of items; the oldest are dropped. */
  limit: number;
  identify(item: Item): string;
  send(item: Item): Promise<unknown>;
  afterFailure: StatusTable;
  /** Returns the item with one more failed try; null gives it up. */
  failedAgain?(item: Item): Item | null;
}

/** Returns false if there is no room for the items. */
export const enqueue = <Item>(outbox: Outbox<Item>, items: Item[]) =>
  write(outbox, [...outbox.stored.read(), ...items]);

/** Sends all waiting items, oldest first. */
export const drain = <Item>(outbox: Outbox<Item>, isDue: (item: Item) => boolean = () => true) =>
  deliver(outbox, outbox.stored.read().filter(isDue));

/**
 * Returns `flush`, which uploads all items, and `retry`, which leaves out those that the server has refused, because each
 * refusal uses up one of an item's tries. They never run at the same time: a flush waits for the end of a retry.
 */
export function flushAndRetry<Item extends { attempts: number }>(
  upload: (isDue: (item: Item) => boolean) => Promise<unknown>,
) {
  let isFlushDue = false;
  const retry = singleFlight(async () => {
    if (!isFlushDue) await upload(({ attempts }) => attempts === 0);
    if (isFlushDue) await upload(() => true);
    isFlushDue = false;
  });
  const flush = () => {
    isFlushDue = true;
    return retry();
  };
  return { flush, retry };
}

/** Sends items one by one, and removes those that are done from the outbox. */
export async function deliver<Item>(outbox: Outbox<Item>, items: Item[]) {
  const account = currentAccount();
  const changed = new Map<string, Item | null>();
  const delivery = { sent: 0, givenUp: 0, stoppedBy: null as number | null };
  for (const item of items) {
    // Another student has signed in, who must not send these items.
    if (currentAccount() !== account) break;
    const status = await trySending(outbox, item);
    const outcome = status === ACCEPTED ? "drop" : afterStatus(outbox.afterFailure, status);
    const left = whatIsLeft(outbox, item, outcome);
    if (left !== item) changed.set(outbox.identify(item), left);
    // A server that is too busy (429) is no answer either, unless it uses up a try.
    if (status === 0 || (status === 429 && outcome !== "retry")) events.unanswered.send();
    if (status === ACCEPTED) delivery.sent++;
    else if (left === null) delivery.givenUp++;
    if (outcome === "stop") {
      delivery.stoppedBy = status;
      break;
    }
  }
  if (changed.size > 0 && currentAccount() === account) {
    // Read again, because items may have been added during the requests.
    const waiting = outbox.stored.read().flatMap((item) => {
      const left = changed.get(outbox.identify(item));
      return left === null ? [] : [left ?? item];
    });
    write(outbox, waiting);
  }
  return delivery;
}

/** Errors without a status mean that the server wasn't reached. */
export const statusOf = (failure: unknown) =>
  isRecord(failure) && typeof failure.status === "number" ? failure.status : 0;

const ACCEPTED = 200;

const trySending = <Item>(outbox: Outbox<Item>, item: Item) =>
  outbox.send(item).then(() => ACCEPTED, statusOf);

const afterStatus = (table: StatusTable, status: number) =>
  table[status] ?? (status >= 500 ? table.server : table.refused);

function whatIsLeft<Item>(outbox: Outbox<Item>, item: Item, outcome: AfterFailure) {
  if (outcome === "drop") return null;
  return outcome === "retry" ? (outbox.failedAgain?.(item) ?? null) : item;
}

function write<Item>({ stored, limit }: Outbox<Item>, items: Item[]) {
  if (items.length > 0) return stored.write(items.slice(-limit));
  stored.remove();
  return true;
}
