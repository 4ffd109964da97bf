import type { StoredUser } from "#common/api/auth.ts";
import { forgetIdentity } from "./account/user-stats.ts";
import { events } from "./events.ts";
import { insistOnSession, readSecret, removeSecret, writeSecret } from "./session-secrets.ts";
import { stored } from "./stored.ts";

/** `expiresAt` is in epoch seconds; an absent one leaves the stored one as it was. */
export function saveSession(
  accessToken: string,
  refreshToken?: string,
  expiresAt?: number,
  user?: StoredUser,
  sessionId?: string,
) {
  // What this answer lacks must not stay behind from the account that was signed in before.
  if (!refreshToken) removeSecret(stored.refreshToken);
  if (!sessionId) removeSecret(stored.sessionId);
  updateTokens(accessToken, refreshToken, expiresAt);
  if (user) insistOnSession(stored.user.write(user));
  setSessionId(sessionId);
  events.signedIn.send();
}

export function updateTokens(accessToken: string, refreshToken?: string, expiresAt?: number) {
  writeSecret(stored.token, accessToken);
  if (refreshToken) writeSecret(stored.refreshToken, refreshToken);
  if (expiresAt !== undefined) insistOnSession(stored.tokenExpiry.write(String(expiresAt)));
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
  for (const secret of [stored.token, stored.refreshToken, stored.sessionId]) removeSecret(secret);
  for (const place of [
    stored.tokenExpiry,
    stored.setupComplete,
    stored.user,
    stored.userNickname,
    stored.userAvatar,
    stored.role,
  ])
    place.remove();
  forgetIdentity();
}

export const isSetupComplete = () => hasFinishedSetupHere() || stored.setupComplete.read() !== "";

export function markSetupComplete() {
  stored.setupComplete.write("1");
  const id = getUser()?.id;
  if (id && !hasFinishedSetupHere()) stored.setupCompleteUsers.write([...finishedSetupHere(), id]);
}

/** Gives a returning student the setup flag back, which signing out removed. */
export function restoreSetupCompleteForCurrentUser() {
  if (hasFinishedSetupHere()) stored.setupComplete.write("1");
}

const finishedSetupHere = () => stored.setupCompleteUsers.read().filter((id) => typeof id === "string");

function hasFinishedSetupHere() {
  const id = getUser()?.id;
  return id !== undefined && finishedSetupHere().includes(id);
}
