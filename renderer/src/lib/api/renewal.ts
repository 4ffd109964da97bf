import { getRefreshToken, getToken, isAccessTokenExpiring, updateTokens } from "../session/session.ts";
import { API_URL, ENDPOINTS, REQUEST_TIMEOUT_MS } from "./config.ts";
import { nativeFetch } from "./native-fetch.ts";
import { stayForTokens } from "./stay-for-tokens.ts";

/** "invalid": the student has to sign in again. "unavailable": the server couldn't be reached, so the session stays. */
type Renewal = "ok" | "invalid" | "unavailable";

let underWay: Promise<Renewal> | undefined;

/** The token of the last renewal and the time when it arrived. */
let renewed = { token: "", at: 0 };
/** Tokens are valid for longer than this. If a newer one seems to expire, this computer's clock is ahead. */
const NEW_FOR_MS = 600_000;

/** The refresh token that the server has refused. It is only sent again if a request needs it. */
let refused: string | undefined;

/** Call it before a request. Otherwise the server refuses the request first. */
export async function renewExpiringToken() {
  const [token, refreshToken] = [getToken(), getRefreshToken()];
  if (!token || !refreshToken || refreshToken === refused || !isAccessTokenExpiring()) return;
  const isNew = token === renewed.token && Date.now() - renewed.at < NEW_FOR_MS;
  if (!isNew) await refreshAccessToken();
}

/** Renews the access token. Concurrent callers share one request. */
export function refreshAccessToken() {
  if (underWay) return underWay;
  const renewal = renew();
  stayForTokens(renewal);
  underWay = renewal.finally(() => {
    // Cleared one turn later, so that calls that fail in the same turn still share the result.
    setTimeout(() => {
      underWay = undefined;
    });
  });
  return underWay;
}

async function renew(): Promise<Renewal> {
  const refreshToken = getRefreshToken();
  if (!refreshToken) return "invalid";
  try {
    const response = await nativeFetch(API_URL + ENDPOINTS.REFRESH, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ refreshToken }),
      signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
    });
    const tokens = response.ok ? await response.json() : null;
    // The student has signed out meanwhile, or another one has signed in, so the response is ignored.
    if (getRefreshToken() !== refreshToken) return "unavailable";
    if (response.status === 400 || response.status === 401) {
      refused = refreshToken;
      return "invalid";
    }
    if (!tokens?.accessToken) return "unavailable";
    updateTokens(tokens.accessToken, tokens.refreshToken, tokens.expiresAt);
    if (tokens.expiresAt) renewed = { token: tokens.accessToken, at: Date.now() };
    return "ok";
  } catch {
    return "unavailable";
  }
}
