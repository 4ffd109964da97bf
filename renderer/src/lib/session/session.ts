import type { StoredUser } from "#common/api/auth.ts";
import { normalisePhone } from "../account/phone-number.ts";
import { forgetIdentity } from "../account/user-stats.ts";
import { events } from "../events.ts";
import { switchRecordsTo } from "../storage/archived-storage.ts";
import { stored } from "../storage/stored.ts";
import { assertSessionStored, readSecret, removeSecret, writeSecret } from "./session-secrets.ts";

/**
 * Signs in and exchanges the records of the former student for those of this account. `expiresAt` is in epoch
 * seconds; without it, the stored value stays.
 */
export function saveSession(
  accessToken: string,
  refreshToken?: string,
  expiresAt?: number,
  user?: StoredUser,
  sessionId?: string,
) {
  const before = getUser();
  if (before && user && accountOf(before) !== accountOf(user)) clearSession();
  try {
    const emailOrPhone = user?.email || normalisePhone(user?.phone) || "";
    if (accountOf(user)) switchRecordsTo(accountOf(user), emailOrPhone);
    // Removes values of an earlier session that the new one doesn't have.
    if (!refreshToken) removeSecret(stored.refreshToken);
    if (!sessionId) removeSecret(stored.sessionId);
    updateTokens(accessToken, refreshToken, expiresAt);
    if (user) assertSessionStored(stored.user.write(user));
    setSessionId(sessionId);
  } catch (failure) {
    clearSession();
    throw failure;
  }
  // Sent last, because listeners send waiting results to the account that is stored now.
  events.signedIn.send();
}

/**
 * Called once for each page load, before anything reads the storage. Archives the records of a student who has signed
 * out: their last page may still have written something, and a power cut may have interrupted the sign-out.
 */
export function switchRecordsToCurrentAccount() {
  if (currentAccount() || !(getUser() || isSignedIn())) switchRecordsTo(currentAccount());
}

/** The signed-in account; empty if there is none. */
export const currentAccount = () => accountOf(getUser());

/** The key of an account's records on this computer. */
const accountOf = (user?: StoredUser | null) => user?.id || user?.email || "";

export function updateTokens(accessToken: string, refreshToken?: string, expiresAt?: number) {
  writeSecret(stored.token, accessToken);
  if (refreshToken) writeSecret(stored.refreshToken, refreshToken);
  if (expiresAt !== undefined) assertSessionStored(stored.tokenExpiry.write(String(expiresAt)));
}

export function setSessionId(sessionId?: string) {
  if (sessionId) writeSecret(stored.sessionId, sessionId);
}

export const getToken = () => readSecret(stored.token);
export const getRefreshToken = () => readSecret(stored.refreshToken);
export const getSessionId = () => readSecret(stored.sessionId);
export const getUser = () => stored.user.read();
export const isSignedIn = () => getToken() !== null;

/** Headers that identify the session for the server. */
export function sessionHeaders(token = getToken(), sessionId = getSessionId()): Record<string, string> {
  return {
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(sessionId && { "x-session-id": sessionId }),
  };
}

export function isAccessTokenExpiring(marginSeconds = 60) {
  const expiresAt = Number(stored.tokenExpiry.read());
  return expiresAt > 0 && Number.isFinite(expiresAt) && Date.now() / 1000 >= expiresAt - marginSeconds;
}

/** Signs the student out on this computer. The list of accounts with a completed set-up stays. */
export function clearSession() {
  dropSession();
  for (const place of [stored.setupComplete, stored.userNickname, stored.userAvatar]) place.remove();
  forgetIdentity();
}

export interface EndedSession {
  /** A message for the student. */
  why: string;
  /** Id of the student. */
  id?: string;
  email?: string;
  phone?: string | null;
  /** The student wants to sign in later. */
  isPostponed?: boolean;
}

/** Ends the session but leaves the student's page and work as they are. */
export function dropSession() {
  for (const secret of [stored.token, stored.refreshToken, stored.sessionId]) removeSecret(secret);
  for (const place of [stored.tokenExpiry, stored.user, stored.role]) place.remove();
}

export const isSetupComplete = () => hasFinishedSetupHere() || stored.setupComplete.read() !== "";

/** Marks the set-up as complete. The value doesn't matter, only that there is one. */
export function markSetupComplete(mark = "1") {
  stored.setupComplete.write(mark);
  const id = getUser()?.id;
  if (id && !hasFinishedSetupHere()) stored.setupCompleteUsers.write([...finishedSetupHere(), id]);
}

/** Restores a returning student's set-up flag, which signing out has removed. */
export function restoreSetupCompleteForCurrentUser() {
  if (hasFinishedSetupHere()) stored.setupComplete.write("1");
}

const finishedSetupHere = () => stored.setupCompleteUsers.read();

function hasFinishedSetupHere() {
  const id = getUser()?.id;
  return id !== undefined && finishedSetupHere().includes(id);
}
