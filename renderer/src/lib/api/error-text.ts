import { isRecord } from "#common/is-record.ts";
import { ApiError } from "./client.ts";
import { whyUnreachable } from "./why-failed.ts";

/** Matches error codes such as "REAUTH_REQUIRED", which aren't shown to students. */
const CODE = /^[A-Z_]+$/;

/** Returns the server's message for a failed call, or the fallback. */
export function apiErrorText(failure: unknown, fallback: string) {
  if (!(failure instanceof ApiError)) return fallback;
  if (failure.isNetworkError)
    return whyUnreachable("No internet connection. Check your connection and try again.");
  const error = isRecord(failure.data) ? failure.data.error : null;
  // If the session has ended, or couldn't be renewed, the message says so.
  const reason = failure.status === 401 ? failure.message : error;
  return typeof reason === "string" && reason.trim() !== "" && !CODE.test(reason) ? reason : fallback;
}
