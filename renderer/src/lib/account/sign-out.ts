import { API_URL, ENDPOINTS } from "../api/config.ts";
import { nativeFetch } from "../api/native-fetch.ts";
import { clearSession, getSessionId, getToken } from "../session.ts";

const LOGOUT_LIMIT_MS = 2500;

/** Ends the session here at once; the server is told on the way out, and nobody waits for it. */
export function signOut() {
  const token = getToken();
  const sessionId = getSessionId();
  clearSession();
  if (!token) return;
  void nativeFetch(API_URL + ENDPOINTS.LOGOUT, {
    method: "POST",
    headers: {
      "Content-Type": "application/json",
      Authorization: `Bearer ${token}`,
      ...(sessionId && { "x-session-id": sessionId }),
    },
    body: "{}",
    // The sign-in page is being loaded already, which would cancel the request.
    keepalive: true,
    signal: AbortSignal.timeout(LOGOUT_LIMIT_MS),
  }).catch(() => {});
}
