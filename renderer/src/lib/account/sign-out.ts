import { API_URL, ENDPOINTS } from "../api/config.ts";
import { nativeFetch } from "../api/native-fetch.ts";
import { goToSignIn } from "../session/leave.ts";
import { clearSession, isSignedIn, sessionHeaders } from "../session/session.ts";

const LOGOUT_LIMIT_MS = 2500;

/** Ends the session here and opens the sign-in page; the server is told in the background. */
export function signOut() {
  const session = isSignedIn() && sessionHeaders();
  clearSession();
  if (session) tellServer(session);
  goToSignIn();
}

function tellServer(session: ReturnType<typeof sessionHeaders>) {
  void nativeFetch(API_URL + ENDPOINTS.LOGOUT, {
    method: "POST",
    headers: { "Content-Type": "application/json", ...session },
    body: "{}",
    // Without this, loading the sign-in page would cancel the request.
    keepalive: true,
    signal: AbortSignal.timeout(LOGOUT_LIMIT_MS),
  }).catch(() => {});
}
