import { isRecord } from "#common/is-record.ts";
import { ApiError } from "~/lib/api/client.ts";

/** What a failed call tells the student: the server's words are for them only when it refused something. */
export function say(failure: unknown, otherwise: string) {
  if (!(failure instanceof ApiError)) return otherwise;
  if (failure.isNetworkError) return "You're offline. Try again when you have a connection.";
  const words = bodyOf(failure).error;
  return failure.status < 500 && typeof words === "string" && words ? words : otherwise;
}

export function errorCode(failure: unknown) {
  const { code } = bodyOf(failure);
  return typeof code === "string" ? code : null;
}

/** Circle is not open to this student. */
export const circleClosed = (failure: unknown) => failure instanceof ApiError && failure.status === 404;

/** No answer came, so nobody here knows whether the server has done what it was asked. */
export const isAnswerLost = (failure: unknown) => failure instanceof ApiError && failure.isNetworkError;

const bodyOf = (failure: unknown) =>
  failure instanceof ApiError && isRecord(failure.data) ? failure.data : {};
