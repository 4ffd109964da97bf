import { isRecord } from "#common/is-record.ts";
import { events } from "../events.ts";
import { currentAccount } from "../session/session.ts";
import type { Stored } from "./storage.ts";

/** Items in local storage that wait until the server has accepted them, or refused them for good. */
export interface Outbox<Item> {
  stored: Stored<Item[]>;
  /** Maximum number of items; the oldest are dropped. Without it, all are kept. */
  limit?: number;
  identify(item: Item): string;
  send(item: Item): Promise<unknown>;
  /** Returns what to store in place of an item that the server has refused. By default it is dropped. */
  refused?(item: Item): Item;
}

/** Returns false if there is no room for the items. */
export const enqueue = <Item>(outbox: Outbox<Item>, items: Item[]) =>
  write(outbox, [...outbox.stored.read(), ...items]);

/** Sends all waiting items, oldest first. */
export const drain = <Item>(outbox: Outbox<Item>) => deliver(outbox, outbox.stored.read());

/**
 * Sends items one by one, and removes each from the outbox once it is done. Two failures in a row end this: the fault
 * isn't in these items, and all others would be sent in vain.
 */
export async function deliver<Item>(outbox: Outbox<Item>, items: Item[]) {
  const account = currentAccount();
  const delivery = { sent: 0, refused: 0, lastStatus: ACCEPTED, isStopped: false };
  for (const item of items) {
    const hasJustFailed = isFailure(delivery.lastStatus);
    const status = await trySending(outbox, item);
    // Another student has signed in. The outbox is hers now, and she must not send these items.
    if (currentAccount() !== account) break;
    delivery.lastStatus = status;
    delivery.isStopped = status === SIGNED_OUT || status === TOO_BUSY || (hasJustFailed && isFailure(status));
    if (status === ACCEPTED) {
      delivery.sent++;
      replace(outbox, item, () => []);
    } else if (isRefusal(status)) {
      delivery.refused++;
      replace(outbox, item, (present) => (outbox.refused ? [outbox.refused(present)] : []));
    } else if (isFailure(status)) {
      // At the end, an item that always fails doesn't block the others.
      replace(outbox, item, (present) => [present]);
    }
    if (isFailure(status) || status === TOO_BUSY) events.unanswered.send();
    if (delivery.isStopped) break;
  }
  return delivery;
}

/** Errors without a status mean that the server wasn't reached. A suspended account counts as signed out. */
export function statusOf(failure: unknown) {
  if (!isRecord(failure) || typeof failure.status !== "number" || failure.isRenewalLost) return 0;
  return failure.isSuspended ? SIGNED_OUT : failure.status;
}

const ACCEPTED = 200;
/** Ends a delivery. The items wait until the student has signed in again. */
export const SIGNED_OUT = 401;
const TOO_SLOW = 408;
const TOO_BUSY = 429;

/** A server that is too busy is no answer either. */
export const isUnanswered = (status: number) => status === 0 || status === TOO_BUSY;

/** True for errors that say nothing about the item. */
const isFailure = (status: number) => status === 0 || status === TOO_SLOW || status >= 500;

const isRefusal = (status: number) =>
  status >= 400 && status < 500 && ![SIGNED_OUT, TOO_SLOW, TOO_BUSY].includes(status);

/** False if the answer came from something between, such as a gateway, a school's filter or a login page. */
export const isServersOwn = (failure: unknown) =>
  isRecord(failure) && isRecord(failure.data) && statusOf(failure) !== 0;

/** Resolves to the status of the server's own answer, or to 0. */
const trySending = <Item>(outbox: Outbox<Item>, item: Item) =>
  outbox.send(item).then(
    () => ACCEPTED,
    (failure) => (isServersOwn(failure) ? statusOf(failure) : 0),
  );

/** Reads the outbox again, as it may have changed during the request. What is left of the item goes to the end. */
function replace<Item>(outbox: Outbox<Item>, item: Item, left: (present: Item) => Item[]) {
  const isSame = (other: Item) => outbox.identify(other) === outbox.identify(item);
  const waiting = outbox.stored.read();
  if (waiting.some(isSame))
    write(outbox, [...waiting.filter((other) => !isSame(other)), ...waiting.filter(isSame).flatMap(left)]);
}

function write<Item>({ stored, limit = Number.POSITIVE_INFINITY }: Outbox<Item>, items: Item[]) {
  if (items.length > 0) return stored.write(items.slice(-limit));
  stored.remove();
  return true;
}
