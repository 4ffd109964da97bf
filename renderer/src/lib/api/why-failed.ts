import { isClockBehind } from "#common/clock-check.ts";
import { type SyncState, syncStore } from "../sync-store.ts";

/**
 * For messages after a failed call that could have several reasons: returns the reason if it is known, otherwise the
 * given words.
 */
export const whyFailed = <Words>(otherwise: Words) =>
  signInReason(syncStore.getState()) ?? whyUnreachable(otherwise);

/** Returns the words for a missing connection. With a wrong date, no server's certificate is valid. */
export const whyUnreachable = <Words>(otherwise: Words) => (isClockBehind() ? WRONG_DATE : otherwise);

export const WRONG_DATE =
  "This computer's date is wrong, so nothing can connect. Set the right date and try again.";

/** Returns why the student has to sign in again; null if she doesn't have to, or can't because she is offline. */
export const signInReason = ({ online, signInReason }: SyncState) => (online ? signInReason : null);
