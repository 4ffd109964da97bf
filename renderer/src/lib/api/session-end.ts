import { isRecord } from "#common/is-record.ts";
import { bridge } from "../bridge.ts";
import { clearSession, getToken } from "../session/session.ts";
import { syncStore } from "../sync-store.ts";

/** The reason why a session ended, for the log. */
export type Ending =
  "account-suspended" | "session-revoked" | "session-missing" | "refresh-invalid" | "rejected-after-refresh";

/** The codes of a 401 response that end the session. For any other, it can be renewed. */
const ENDINGS = new Map<unknown, Ending>([
  ["SESSION_REVOKED", "session-revoked"],
  ["SESSION_MISSING", "session-missing"],
]);

/** Only these reasons come with a message for students. The server's other messages are for developers. */
export const isExplained = (reason: Ending) => reason === "session-revoked" || reason === "account-suspended";

export const SESSION_ENDED = "Your session has ended. Please sign in again.";

export const endingIn = (body: unknown) => (isRecord(body) ? ENDINGS.get(body.code) : undefined);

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

let endHere: typeof endSession | null = null;

/** Sets another handler, for pages that stay open when the session ends. Background calls may end it there, too. */
export function endSessionsBy(end: typeof endSession) {
  endHere = end;
}
export const canBackgroundCallsEndSession = () => endHere !== null;

export function endSession(reason: Ending, message: string) {
  logAuth(reason);
  if (endHere) return endHere(reason, message);
  clearSession();
  if (reason === "account-suspended") onAccountSuspended?.(message);
  else if (reason === "session-revoked") onSessionRevoked?.(message);
  else onUnauthorized?.();
}

/** The latest call for which the student is asked to sign in. */
let refused: { path: string; token: string | null } | undefined;

/** Keeps the session and the page, with everything that the student has typed. Pages then offer to sign in. */
export function askToSignIn(reason: Ending, message: string, path: string) {
  const signInReason = isExplained(reason) ? message : SESSION_ENDED;
  refused = { path, token: getToken() };
  if (syncStore.getState().signInReason === signInReason) return;
  logAuth(reason);
  syncStore.setState({ signInReason });
}

/**
 * With the same token, only the refused call shows that the session works after all: some others succeed without one.
 */
export function stopAskingAfter(path: string) {
  if (!refused || (path !== refused.path && getToken() === refused.token)) return;
  refused = undefined;
  syncStore.setState({ signInReason: null });
}

export const logAuth = (reason: Ending | "refresh-unavailable") =>
  bridge()?.log("warn", "[auth]", reason, "");
