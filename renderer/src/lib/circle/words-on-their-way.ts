import type { CircleThread } from "#common/api/circle-records.ts";
import { isAnswerLost } from "./failures.ts";

interface Words {
  body: string;
  parentId: string | null;
  /** The thread as the student saw it. */
  thread: CircleThread | undefined;
  send: () => Promise<unknown>;
  /** The thread as it is now. */
  read: () => Promise<CircleThread | null>;
}

/**
 * Sends what one reply box holds, so that it never arrives twice. When an answer gets lost, the server may have
 * the words all the same: they are looked for before anything is said, and before they are sent again.
 */
export function sendingOnce() {
  /** The replies that were there before words got lost; nothing while all is certain. */
  let before: Set<string> | undefined;

  return async ({ body, parentId, thread, send, read }: Words) => {
    const known = before ?? new Set(thread?.comments.map(({ id }) => id));
    const haveArrived = async () =>
      (await read())?.comments.some(
        (reply) => reply.mine && reply.body === body && reply.parentId === parentId && !known.has(reply.id),
      ) ?? false;

    const wereThere = before !== undefined && (await haveArrived());
    before = undefined;
    if (wereThere) return;
    try {
      await send();
    } catch (failure) {
      const isLost = isAnswerLost(failure);
      if (isLost && (await haveArrived().catch(() => false))) return;
      if (isLost) before = known;
      throw failure;
    }
  };
}
