import { DAY_MS } from "#common/calendar-days.ts";
import { isResponseLost, isTimedOut } from "./failures.ts";

interface Sending<Answer> {
  send: () => Promise<Answer>;
  /** Returns the ids of existing items, which may look the same as the new one. The item is sent even if this fails. */
  known: () => string[] | Promise<string[]>;
  /** Looks for the sent item on the server, ignoring known ones. */
  find: (isKnown: IsKnown) => Promise<Answer | null>;
}

type IsKnown = (item: { id: string; createdAt?: string }) => boolean;

/**
 * Creates a function that sends an item without duplicates. If the response is lost, the server may still have stored
 * the item, so it is looked for there before reporting an error and before sending again. A time-out ends the try, so
 * that the student doesn't wait for another one.
 */
export function sendExactlyOnce() {
  /** Recognises the items that existed before the last send whose response was lost. */
  let before: IsKnown | undefined;

  return async <Answer>({ send, known, find }: Sending<Answer>): Promise<Answer> => {
    const isKnown = before ?? (await recogniserOf(known));
    const look = () => find(isKnown);
    const arrivedBefore = before && (await look());
    before = undefined;
    if (arrivedBefore) return arrivedBefore;
    try {
      return await send();
    } catch (failure) {
      if (!isResponseLost(failure)) throw failure;
      const arrived = isTimedOut(failure) ? null : await look().catch(() => null);
      if (arrived) return arrived;
      before = isKnown;
      throw failure;
    }
  };
}

async function recogniserOf(known: Sending<unknown>["known"]): Promise<IsKnown> {
  try {
    const ids = new Set(await known());
    return ({ id }) => ids.has(id);
  } catch (failure) {
    if (isTimedOut(failure)) throw failure;
    // Without ids only the age is left. Students rarely post the same twice a day, but a weekly poll is usual.
    const yesterday = Date.now() - DAY_MS;
    return ({ createdAt = "" }) => Date.parse(createdAt) < yesterday;
  }
}
