import { isRecord } from "#common/is-record.ts";
import { currentAccount } from "../session/session.ts";
import type { Stored } from "./storage.ts";

/**
 * What a failed request means for its item and for those after it. A stop leaves the rest untried;
 * only a retry costs the item one of its tries.
 */
type AfterFailure = "drop" | "keep" | "retry" | "stop";

/** By HTTP status, 0 for no answer. `server` stands for 500 and above, `refused` for every other status. */
interface StatusTable {
  readonly [status: number]: AfterFailure;
  readonly server: AfterFailure;
  readonly refused: AfterFailure;
}

/** Work that waits in local storage until the server has taken it. */
export interface Outbox<Item> {
  stored: Stored<Item[]>;
  /** The newest so many are kept. */
  limit: number;
  identify(item: Item): string;
  send(item: Item): Promise<unknown>;
  afterFailure: StatusTable;
  /** The item after one more failed try; null gives it up. */
  failedAgain?(item: Item): Item | null;
}

/** False when the storage refused the items. */
export const enqueue = <Item>(outbox: Outbox<Item>, items: Item[]) =>
  write(outbox, [...outbox.stored.read(), ...items]);

/** Sends what waits, oldest first. */
export const drain = <Item>(outbox: Outbox<Item>, isDue: (item: Item) => boolean = () => true) =>
  deliver(outbox, outbox.stored.read().filter(isDue));

/** Sends the items one at a time; those that are done with leave the outbox. */
export async function deliver<Item>(outbox: Outbox<Item>, items: Item[]) {
  const account = currentAccount();
  const changed = new Map<string, Item | null>();
  const delivery = { sent: 0, givenUp: 0, stoppedBy: null as number | null };
  for (const item of items) {
    // Somebody else has signed in meanwhile: the next item would go to them.
    if (currentAccount() !== account) break;
    const status = await trySending(outbox, item);
    const outcome = status === ACCEPTED ? "drop" : afterStatus(outbox.afterFailure, status);
    const left = whatIsLeft(outbox, item, outcome);
    if (left !== item) changed.set(outbox.identify(item), left);
    if (status === ACCEPTED) delivery.sent++;
    else if (left === null) delivery.givenUp++;
    if (outcome === "stop") {
      delivery.stoppedBy = status;
      break;
    }
  }
  if (changed.size > 0 && currentAccount() === account) {
    // Read again: items may have come in while the requests ran.
    const waiting = outbox.stored.read().flatMap((item) => {
      const left = changed.get(outbox.identify(item));
      return left === null ? [] : [left ?? item];
    });
    write(outbox, waiting);
  }
  return delivery;
}

/** A failure without a status never reached the server. */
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
