import { ApiError } from "~/lib/api/client.ts";
import { dropSession, getUser, isSignedIn } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";

export const SIGN_IN_AGAIN = "Please sign in again to continue.";

/** Leaves the student at their work, which is all on this computer. The rail tells them why, and lets them sign in. */
export function endSession(why = SIGN_IN_AGAIN) {
  // A call that was made without a session ends none.
  if (!isSignedIn()) return;
  const { id, email, phone } = getUser() ?? {};
  dropSession();
  stored.endedSession.keep({ why, id, email, phone });
}

/** Why a call of `~/lib` failed, if it was for want of a session; undefined for all other reasons. */
export function sessionProblem(failure: unknown) {
  const refusal = failure instanceof Error && failure.cause instanceof ApiError ? failure.cause : failure;
  if (!(refusal instanceof ApiError) || refusal.status !== 401) return undefined;
  // The session can also be there still, and just not be renewed now.
  return isSignedIn() ? refusal.message : SIGN_IN_AGAIN;
}
