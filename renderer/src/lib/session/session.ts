import type { StoredUser } from "#common/api/auth.ts";
import { forgetIdentity } from "../account/user-stats.ts";
import { events } from "../events.ts";
import { takeUpRecordsOf } from "../storage/archived-storage.ts";
import { stored } from "../storage/stored.ts";
import { assertSessionStored, readSecret, removeSecret, writeSecret } from "./session-secrets.ts";

/**
 * Signs in. The records of this account take the place of those of whoever was here before. `expiresAt` is in
 * epoch seconds; an absent one leaves the stored one as it was.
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
    if (accountOf(user)) takeUpRecordsOf(accountOf(user));
    // What this answer lacks must not stay behind from an earlier session.
    if (!refreshToken) removeSecret(stored.refreshToken);
    if (!sessionId) removeSecret(stored.sessionId);
    updateTokens(accessToken, refreshToken, expiresAt);
    if (user) assertSessionStored(stored.user.write(user));
    setSessionId(sessionId);
  } catch (failure) {
    clearSession();
    throw failure;
  }
  // Whoever hears of it sends what waits, so it has to be clear whose that is.
  events.signedIn.send();
}

/**
 * Once a page load, before anything reads the storage. Who has signed out left a page that might still have
 * written something, so their records go to rest only now; and a power cut may have come between.
 */
export function layOutRecords() {
  if (currentAccount() || !(getUser() || isSignedIn())) takeUpRecordsOf(currentAccount());
}

/** Who is signed in; empty for nobody. */
export const currentAccount = () => accountOf(getUser());

/** What the student's records on this computer are kept under. */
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

/** By these the server knows whose request it is. */
export function sessionHeaders(): Record<string, string> {
  const token = getToken();
  const sessionId = getSessionId();
  return {
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(sessionId && { "x-session-id": sessionId }),
  };
}

export function isAccessTokenExpiring(marginSeconds = 60) {
  const expiresAt = Number(stored.tokenExpiry.read());
  return expiresAt > 0 && Number.isFinite(expiresAt) && Date.now() / 1000 >= expiresAt - marginSeconds;
}

/** Signs the student out on this computer. The list of those who finished setup here stays. */
export function clearSession() {
  dropSession();
  for (const place of [stored.setupComplete, stored.userNickname, stored.userAvatar]) place.remove();
  forgetIdentity();
}

export interface EndedSession {
  /** A sentence for the student. */
  why: string;
  /** Whose it was. */
  id?: string;
  email?: string;
  phone?: string | null;
}

/** Ends the session and leaves the student at their work, which stays on this computer. */
export function dropSession() {
  for (const secret of [stored.token, stored.refreshToken, stored.sessionId]) removeSecret(secret);
  for (const place of [stored.tokenExpiry, stored.user, stored.role]) place.remove();
}

export const isSetupComplete = () => hasFinishedSetupHere() || stored.setupComplete.read() !== "";

/** Whoever asks looks only whether there is a mark. */
export function markSetupComplete(mark = "1") {
  stored.setupComplete.write(mark);
  const id = getUser()?.id;
  if (id && !hasFinishedSetupHere()) stored.setupCompleteUsers.write([...finishedSetupHere(), id]);
}

/** Gives a returning student the setup flag back, which signing out removed. */
export function restoreSetupCompleteForCurrentUser() {
  if (hasFinishedSetupHere()) stored.setupComplete.write("1");
}

const finishedSetupHere = () => stored.setupCompleteUsers.read();

function hasFinishedSetupHere() {
  const id = getUser()?.id;
  return id !== undefined && finishedSetupHere().includes(id);
}
