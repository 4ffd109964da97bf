import { isRecord } from "#common/is-record.ts";
import { ApiError } from "~/lib/api/client.ts";
import { whyUnreachable } from "~/lib/api/why-failed.ts";

/** Returns a message for a failed call. The server's own text is only used if it rejected the request (4xx). */
export function errorMessage(failure: unknown, fallbackMessage: string) {
  if (!(failure instanceof ApiError)) return fallbackMessage;
  if (failure.isNetworkError) return whyUnreachable("You're offline. Try again when you have a connection.");
  if (failure.status === 401) return failure.message;
  const words = bodyOf(failure).error;
  return failure.status < 500 && typeof words === "string" && words ? words : fallbackMessage;
}

export function errorCode(failure: unknown) {
  const { code } = bodyOf(failure);
  return typeof code === "string" ? code : null;
}

/** True if Circle isn't open to this student. */
export const circleClosed = (failure: unknown) => failure instanceof ApiError && failure.status === 404;

/** True if there was no response, so that the request may or may not have been carried out. */
export const isResponseLost = (failure: unknown): failure is ApiError =>
  failure instanceof ApiError && failure.isNetworkError;

/** True if the server took too long to respond. */
export const isTimedOut = (failure: unknown) => isResponseLost(failure) && !failure.isUnreachable;

const bodyOf = (failure: unknown) =>
  failure instanceof ApiError && isRecord(failure.data) ? failure.data : {};
