import { auth } from "#common/api/auth.ts";
import { isRecord } from "#common/is-record.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { bridge } from "../bridge.ts";
import { pathTo } from "../navigation/pages.ts";
import {
  isSetupComplete,
  markSetupComplete,
  restoreSetupCompleteForCurrentUser,
  saveSession,
} from "../session/session.ts";
import { NotStored } from "../storage/storage.ts";
import { adoptServerProfile, fetchProfileFromServer } from "./student-profile-sync.ts";

/** The functions below never throw: errors are returned with a message for the student. */
export type Outcome = { ok: true } | { ok: false; error: string };

export type SignInResult =
  | { ok: true; accessToken: string }
  /** Includes the email address if it hasn't been verified yet. */
  | { ok: false; error: string; unverifiedEmail?: string };

export async function login(email: string, password: string, explain = failureText): Promise<SignInResult> {
  try {
    const deviceLabel = await buildDeviceLabel();
    const session = await call(auth.login, { body: { email, password, deviceLabel } });
    const { accessToken, refreshToken, expiresAt, user, sessionId } = session;
    if (!accessToken) throw new Error("The answer holds no session.");
    saveSession(accessToken, refreshToken, expiresAt, user, sessionId);
    return { ok: true, accessToken };
  } catch (failure) {
    const refusal = failure instanceof ApiError && isRecord(failure.data) ? failure.data : {};
    if (refusal.error === "EMAIL_NOT_VERIFIED") {
      return { ok: false, error: "unverified", unverifiedEmail: String(refusal.email || email) };
    }
    return { ok: false, error: explain(failure, "Login failed. Try again.") };
  }
}

/** The new account can sign in once its address is verified. */
export async function register(name: string, email: string, password: string): Promise<Outcome> {
  const fallback = "Registration failed. Try again.";
  try {
    const { success } = await call(auth.register, { body: { name, email, password } });
    return success === false ? { ok: false, error: fallback } : { ok: true };
  } catch (failure) {
    return { ok: false, error: failureText(failure, fallback) };
  }
}

/** Resolves to false if no message was sent. */
export const resendVerification = (email: string) =>
  call(auth.resendVerification, { body: { email } }).then(
    () => true,
    () => false,
  );

export async function forgotPassword(email: string): Promise<Outcome> {
  try {
    await call(auth.forgotPassword, { body: { email } });
    return { ok: true };
  } catch (failure) {
    return { ok: false, error: failureText(failure, "Failed to send reset email") };
  }
}

/** Returns the first page after a sign-in: home if the student is set up, here or on another computer. */
export async function routeAfterAuth() {
  restoreSetupCompleteForCurrentUser();
  if (isSetupComplete()) {
    // The student chose class and subjects before signing in; this stores the set-up for the account, too.
    markSetupComplete();
    return { path: pathTo("home") };
  }
  const profile = await fetchProfileFromServer();
  if (!profile || !adoptServerProfile(profile)) return { path: pathTo("education-stage") };
  markSetupComplete();
  return { path: pathTo("home") };
}

/** The name of this computer in the student's list of devices. */
export async function buildDeviceLabel() {
  const version = await bridge()
    ?.getAppVersion()
    .catch(() => "");
  return ["Vazuzevu Desktop", version].filter(Boolean).join(" ");
}

export const failureText = (failure: unknown, fallback: string): string =>
  ((failure instanceof ApiError || failure instanceof NotStored) && failure.message) || fallback;
