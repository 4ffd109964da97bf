import { auth } from "#common/api/auth.ts";
import { pathOf } from "#common/api/endpoint.ts";
import { GOOGLE_CALLBACK, google } from "#common/api/google.ts";
import { call } from "../api/call.ts";
import { AUTH_SERVICE_URL } from "../api/config.ts";
import { bridge, requireBridge } from "../bridge.ts";
import { saveSession } from "../session/session.ts";
import { stored } from "../storage/stored.ts";
import { buildDeviceLabel, failureText, type SignInResult } from "./auth-flow.ts";

const START_LIMIT_MS = 600_000;

let stopListening: (() => void) | undefined;

/**
 * Sends the student to the system browser, whose last page leads back into the application. `onResult`
 * hears of it then, once; until then nothing is known, as the student may just close the browser.
 */
export async function startOAuth(
  onResult: (result: SignInResult) => void,
  provider = "google",
  explain = failureText,
) {
  stopListening?.();
  stored.googleSignInStartedAt.keep(String(Date.now()));
  stopListening = bridge()?.onOAuthCallbackRepeat(async (url) => {
    if (!url.startsWith(GOOGLE_CALLBACK)) return;
    stopListening?.();
    stopListening = undefined;
    onResult(await completeOAuth(url, explain));
  });
  const page = pathOf(google.authorize, {}, { provider, redirect_to: GOOGLE_CALLBACK });
  if (!(await requireBridge().openExternal(AUTH_SERVICE_URL + page)))
    throw new Error("The browser could not be opened.");
}

async function completeOAuth(url: string, explain: typeof failureText): Promise<SignInResult> {
  // Any program can open such a link, and would sign the student in to an account that isn't theirs.
  if (!wasJustStarted()) return { ok: false, error: NOT_STARTED };
  const tokens = tokensIn(url);
  if (!tokens) return { ok: false, error: "Google sign-in failed. Please try again." };
  const { accessToken, refreshToken, expiresAt } = tokens;
  try {
    const query = { newSession: "1", deviceLabel: await buildDeviceLabel() } as const;
    const { user, sessionId } = await call(auth.me, { query, token: accessToken });
    saveSession(accessToken, refreshToken, expiresAt, user, sessionId);
    return { ok: true, accessToken };
  } catch (failure) {
    return { ok: false, error: explain(failure, "Sign-in failed. Please try again.") };
  }
}

export interface HostedSession {
  accessToken: string;
  refreshToken: string;
  /** In epoch seconds. */
  expiresAt: number;
}

/** What the system browser's last page hands over. */
export function tokensIn(callback: string): HostedSession | null {
  const answer = new URLSearchParams(callback.split("#")[1]);
  const accessToken = answer.get("access_token");
  if (!accessToken) return null;
  const lifetime = Number.parseInt(answer.get("expires_in") ?? "3600", 10);
  const expiresAt = Math.floor(Date.now() / 1000) + lifetime;
  return { accessToken, refreshToken: answer.get("refresh_token") ?? "", expiresAt };
}

/** Each start is good for one way back. */
function wasJustStarted() {
  const startedAt = Number(stored.googleSignInStartedAt.read());
  stored.googleSignInStartedAt.remove();
  const elapsed = Date.now() - startedAt;
  return startedAt > 0 && elapsed >= 0 && elapsed <= START_LIMIT_MS;
}

const NOT_STARTED =
  "That sign-in link was not started from this app, or it has expired. Choose Continue with Google again.";
