import type { StoredUser } from "#common/api/auth.ts";
import { refreshAccessToken } from "~/lib/api/renewal.ts";
import {
  clearSession,
  getToken,
  getUser,
  isAccessTokenExpiring,
  saveSession,
} from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { addressOf } from "../../../core/address.ts";

interface Session {
  accessToken: string;
  refreshToken?: string;
  expiresAt?: number;
}

/** Session functions for pages that require a signed-in student: `if (!(await AuthService.guard())) return;` */
export const AuthService = {
  saveSession: ({ accessToken, refreshToken, expiresAt }: Session, user?: StoredUser) =>
    saveSession(accessToken, refreshToken, expiresAt, user),
  clearSession,
  getToken,
  getUser,
  isAuthenticated,
  refreshSession,

  /** Returns false and opens the sign-in page if the student isn't signed in. */
  async guard(loginPath = addressOf("login")) {
    if (isAuthenticated() || (await refreshSession())) return true;
    location.replace(loginPath);
    return false;
  },
  logout(loginPath = addressOf("login")) {
    clearSession();
    location.replace(loginPath);
  },
};

/** Returns false if the expiry time is unknown, so that the session is renewed. */
function isAuthenticated() {
  return getToken() !== null && Number(stored.tokenExpiry.read()) > 0 && !isAccessTokenExpiring(0);
}

async function refreshSession() {
  return (await refreshAccessToken()) === "ok";
}
