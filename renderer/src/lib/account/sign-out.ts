import { API_URL, ENDPOINTS } from "../api/config.ts";
import { nativeFetch } from "../api/native-fetch.ts";
import { goToSignIn } from "../session/leave.ts";
import { clearSession, isSignedIn, sessionHeaders } from "../session/session.ts";

const LOGOUT_LIMIT_MS = 2500;

/** Ends the session and opens the sign-in page. */
export function signOut() {
  leaveAccount();
  goToSignIn();
}

/** Ends the session here; the server is told in the background. */
export function leaveAccount() {
  const session = isSignedIn() && sessionHeaders();
  clearSession();
  if (session) endOnServer(session);
}

/** Ends the session with these headers on the server, in the background. */
export function endOnServer(session: ReturnType<typeof sessionHeaders>) {
  void nativeFetch(API_URL + ENDPOINTS.LOGOUT, {
    method: "POST",
    headers: { "Content-Type": "application/json", ...session },
    body: "{}",
    // Without this, loading the sign-in page would cancel the request.
    keepalive: true,
    signal: AbortSignal.timeout(LOGOUT_LIMIT_MS),
  }).catch(() => {});
}
