import { account } from "#common/api/account.ts";
import { auth } from "#common/api/auth.ts";
import { phoneSignIn } from "#common/api/phone-sign-in.ts";
import { SUPPORT_EMAIL } from "#common/settings.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { apiErrorText } from "../api/error-text.ts";
import { whyUnreachable } from "../api/why-failed.ts";
import { setSessionId, updateTokens } from "../session/session.ts";
import { askSupport } from "../support/ask-support.ts";
import { refusalIn } from "./account-phone.ts";
import { forgetStudentHere } from "./reset-account.ts";

/** Changes the password. All other sessions end; this computer gets a new one. */
export async function changePassword(currentPassword: string, newPassword: string) {
  const body = { currentPassword, newPassword, deviceLabel: "Desktop app" };
  const { session } = await sendConnected(() => call(account.changePassword, { body }));
  if (!session?.accessToken) return;
  updateTokens(session.accessToken, session.refreshToken, session.expiresAt);
  setSessionId(session.sessionId);
}

/** Returns the message for a failed request. */
export const whyNotChanged = (failure: unknown) =>
  failure instanceof Unanswered
    ? "The server didn't answer, so your password may have been changed. Open this page again in a minute: if it asks you to sign in, use the new password."
    : apiErrorText(failure, "Your password was not changed. Please try again.");

/** Returns all of the account's data on the server as JSON. */
export const exportAccountData = async () => JSON.stringify(await call(account.export), null, 2);

export type Deletion = { ok: true } | ({ ok: false } & ReturnType<typeof whyNotDeleted>);

/** Deletes the account, and then the student's records on this computer. */
export async function deleteAccount(password?: string): Promise<Deletion> {
  try {
    const sent = password ? { body: { password } } : {};
    const { success } = await sendConnected(() => call(auth.deleteAccount, sent));
    if (success === false) return { ok: false, ...whyNotDeleted(null) };
  } catch (failure) {
    return { ok: false, ...whyNotDeleted(failure) };
  }
  // The account is gone, even if another program locks the records.
  await forgetStudentHere().catch((failure) => console.warn("The records are not deleted:", failure));
  return { ok: true };
}

/** Returns the message for a failed request. */
export function whyNotDeleted(failure: unknown) {
  if (isWrongPassword(failure)) {
    const message = apiErrorText(failure, "That password is not right. Nothing was deleted.");
    return { reason: "wrong_password", message } as const;
  }
  if (refusalIn(failure).code === "REAUTH_REQUIRED") {
    const message = "To confirm it is you, log out and sign back in, then delete within 15 minutes.";
    return { reason: "reauth", message } as const;
  }
  if (failure instanceof Unanswered) {
    const message =
      "The server didn't answer, so your account may have been deleted. Open this page again in a minute: if it asks you to sign in, the account is gone.";
    return { reason: "unanswered", message } as const;
  }
  if (failure instanceof ApiError && failure.isNetworkError) {
    const message = whyUnreachable(
      "No internet connection, so nothing was deleted. Reconnect and try again.",
    );
    return { reason: "network", message } as const;
  }
  // The session has ended.
  if (failure instanceof ApiError && failure.status === 401) {
    return { reason: "reauth", message: failure.message } as const;
  }
  const message = `The server could not delete your account, so nothing was deleted. Try again, or ${askSupport()}.`;
  return { reason: "server", message } as const;
}

/** The request was sent, but no response came. So the server may have done what it was asked. */
class Unanswered extends ApiError {}

/** Enough for a connection that works. */
const CONNECTED_WITHIN_MS = 5000;

/** Sends nothing if there is no connection. Without the first request, this would look the same as a lost response. */
async function sendConnected<Answer>(send: () => Promise<Answer>) {
  const signal = AbortSignal.timeout(CONNECTED_WITHIN_MS);
  await call(phoneSignIn.capabilities, { signal }).catch((failure: ApiError) => {
    if (failure.isNetworkError && !signal.aborted) throw failure;
  });
  return send().catch((failure: ApiError) => {
    throw failure.isNetworkError ? new Unanswered(0, null, failure.message) : failure;
  });
}

/** True if the server rejected the current password. */
export const isWrongPassword = (failure: unknown) => refusalIn(failure).code === "REAUTH_WRONG_PASSWORD";

/** Returns a mailto link for asking the support team instead. */
export function deletionEmail(email: string) {
  const subject = encodeURIComponent("Delete my Vazuzevu account");
  const body = encodeURIComponent(`Please delete my account and all data.\n\nEmail: ${email}`);
  return `mailto:${SUPPORT_EMAIL}?subject=${subject}&body=${body}`;
}
