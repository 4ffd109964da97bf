import { isRecord } from "#common/is-record.ts";
import { ApiError } from "./client.ts";

/** A bare code, such as "REAUTH_REQUIRED", says nothing to a student. */
const CODE = /^[A-Z_]+$/;

/** Why a call failed, in the server's own sentence where it has one. */
export function apiErrorText(failure: unknown, fallback: string) {
  if (!(failure instanceof ApiError)) return fallback;
  if (failure.isNetworkError) return "No internet connection. Check your connection and try again.";
  const reason = isRecord(failure.data) ? failure.data.error : null;
  return typeof reason === "string" && reason.trim() !== "" && !CODE.test(reason) ? reason : fallback;
}
