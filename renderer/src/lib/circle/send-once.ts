import { isAnswerLost } from "./failures.ts";

/**
 * For words that must not arrive twice. When an answer gets lost, the server may have them all the same: they
 * are looked for there before anything is said, and before they are sent again.
 */
export function sendingOnce() {
  let isUnsure = false;
  return async <Answer>(send: () => Promise<Answer>, find: () => Promise<Answer | null>): Promise<Answer> => {
    const arrivedBefore = isUnsure ? await find() : null;
    isUnsure = false;
    if (arrivedBefore) return arrivedBefore;
    try {
      return await send();
    } catch (failure) {
      if (!isAnswerLost(failure)) throw failure;
      const arrived = await find().catch(() => null);
      if (arrived) return arrived;
      isUnsure = true;
      throw failure;
    }
  };
}
