import { isAnswerLost } from "./failures.ts";

interface Sending<Answer> {
  send: () => Promise<Answer>;
  /** The ids of what is there already, of which some may look the same. */
  known: () => string[] | Promise<string[]>;
  /** Looks on the server for what was sent. */
  find: (isKnown: (id: string) => boolean) => Promise<Answer | null>;
}

/**
 * For what must not arrive twice. When an answer gets lost, the server may have taken it all the same: it is
 * looked for there before anything is said, and before it is sent again.
 */
export function sendExactlyOnce() {
  /** What was there before an answer got lost; nothing while all is certain. */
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
      if (!isAnswerLost(failure)) throw failure;
      const arrived = await look().catch(() => null);
      if (arrived) return arrived;
      before = there;
      throw failure;
    }
  };
}
