import { API_URL, ENDPOINTS } from "../api/config.ts";
import { nativeFetch } from "../api/native-fetch.ts";
import { clearSession, isSignedIn, sessionHeaders } from "../session.ts";

const LOGOUT_LIMIT_MS = 2500;

/** Ends the session here at once; the server is told on the way out, and nobody waits for it. */
export function signOut() {
  const session = isSignedIn() && sessionHeaders();
  clearSession();
  if (!session) return;
  void nativeFetch(API_URL + ENDPOINTS.LOGOUT, {
    method: "POST",
    headers: { "Content-Type": "application/json", ...session },
    body: "{}",
    // The sign-in page is being loaded already, which would cancel the request.
    keepalive: true,
    signal: AbortSignal.timeout(LOGOUT_LIMIT_MS),
  }).catch(() => {});
}
