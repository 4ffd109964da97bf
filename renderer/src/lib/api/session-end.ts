import { bridge } from "../bridge.ts";
import { clearSession } from "../session.ts";

/** Why the server's answer ends a session, as it stands in the log. */
export type Ending =
  "account-suspended" | "session-revoked" | "session-missing" | "refresh-invalid" | "rejected-after-refresh";

type Handler = (message: string) => void;

let onUnauthorized: (() => void) | null = null;
let onSessionRevoked: Handler | null = null;
let onAccountSuspended: Handler | null = null;

export function setUnauthorizedHandler(handler: typeof onUnauthorized) {
  onUnauthorized = handler;
}
export function setSessionRevokedHandler(handler: typeof onSessionRevoked) {
  onSessionRevoked = handler;
}
export function setAccountSuspendedHandler(handler: typeof onAccountSuspended) {
  onAccountSuspended = handler;
}

export function endSession(reason: Ending, message: string) {
  logAuth(reason);
  clearSession();
  if (reason === "account-suspended") onAccountSuspended?.(message);
  else if (reason === "session-revoked") onSessionRevoked?.(message);
  else onUnauthorized?.();
}

export const logAuth = (reason: Ending | "refresh-unavailable") =>
  bridge()?.log("warn", "[auth]", reason, "");
