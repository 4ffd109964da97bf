import { getRefreshToken, updateTokens } from "../session/session.ts";
import { API_URL, ENDPOINTS, REQUEST_TIMEOUT_MS } from "./config.ts";
import { nativeFetch } from "./native-fetch.ts";
import { stayForTokens } from "./stay-for-tokens.ts";

/** "invalid": the server wants a new sign-in. "unavailable": nothing is known, so the session stays. */
type Renewal = "ok" | "invalid" | "unavailable";

let underWay: Promise<Renewal> | undefined;

/** Gets a new access token. Everyone who asks meanwhile shares the one request and its outcome. */
export function refreshAccessToken() {
  if (underWay) return underWay;
  const renewal = renew();
  stayForTokens(renewal);
  underWay = renewal.finally(() => {
    // A turn later, so that those who learn of a refusal in the same turn still share it.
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
    // Who signed out meanwhile, or in as somebody else, is not touched by the answer to the old token.
    if (getRefreshToken() !== refreshToken) return "unavailable";
    if (response.status === 400 || response.status === 401) return "invalid";
    if (!tokens?.accessToken) return "unavailable";
    updateTokens(tokens.accessToken, tokens.refreshToken, tokens.expiresAt);
    return "ok";
  } catch {
    return "unavailable";
  }
}
