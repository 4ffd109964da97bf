import { isResponseLost } from "./failures.ts";

interface Sending<Answer> {
  send: () => Promise<Answer>;
  /** Returns the ids of existing items, which may look the same as the new one. */
  known: () => string[] | Promise<string[]>;
  /** Looks for the sent item on the server, ignoring known ids. */
  find: (isKnown: (id: string) => boolean) => Promise<Answer | null>;
}

/**
 * Creates a function that sends an item without duplicates. If the response is lost, the server may still have stored
 * the item, so it is looked for there before reporting an error and before sending again.
 */
export function sendExactlyOnce() {
  /** The ids that existed before the last send whose response was lost. */
  let before: Set<string> | undefined;

  return async <Answer>({ send, known, find }: Sending<Answer>): Promise<Answer> => {
    const there = before ?? new Set(await known());
    const look = () => find((id) => there.has(id));
    const arrivedBefore = before && (await look());
    before = undefined;
    if (arrivedBefore) return arrivedBefore;
    try {
      return await send();
    } catch (failure) {
      if (!isResponseLost(failure)) throw failure;
      const arrived = await look().catch(() => null);
      if (arrived) return arrived;
      before = there;
      throw failure;
    }
  };
}
