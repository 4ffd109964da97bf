import { account } from "#common/api/account.ts";
import { auth } from "#common/api/auth.ts";
import { SUPPORT_EMAIL } from "#common/settings.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { apiErrorText } from "../api/error-text.ts";
import { setSessionId, updateTokens } from "../session/session.ts";
import { refusalIn } from "./account-phone.ts";
import { forgetStudentHere } from "./reset-account.ts";

/** Changes the password. All other sessions end; this computer gets a new one. */
export async function changePassword(currentPassword: string, newPassword: string) {
  const { session } = await call(account.changePassword, {
    body: { currentPassword, newPassword, deviceLabel: "Desktop app" },
  });
  if (!session?.accessToken) return;
  updateTokens(session.accessToken, session.refreshToken, session.expiresAt);
  setSessionId(session.sessionId);
}

/** Returns all of the account's data on the server as JSON. */
export const exportAccountData = async () => JSON.stringify(await call(account.export), null, 2);

export type Deletion =
  { ok: true } | { ok: false; reason: "wrong_password" | "reauth" | "network" | "server"; message: string };

/** Deletes the account, and then the student's records on this computer. */
export async function deleteAccount(password?: string): Promise<Deletion> {
  try {
    const { success } = await call(auth.deleteAccount, password ? { body: { password } } : {});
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
  if (failure instanceof ApiError && failure.isNetworkError) {
    const message = "No internet connection, so nothing was deleted. Reconnect and try again.";
    return { reason: "network", message } as const;
  }
  const message = `The server could not delete your account, so nothing was deleted. Try again, or email ${SUPPORT_EMAIL}.`;
  return { reason: "server", message } as const;
}

/** True if the server rejected the current password. */
export const isWrongPassword = (failure: unknown) => refusalIn(failure).code === "REAUTH_WRONG_PASSWORD";

/** Returns a mailto link for asking the support team instead. */
export function deletionEmail(email: string) {
  const subject = encodeURIComponent("Delete my Vazuzevu account");
  const body = encodeURIComponent(`Please delete my account and all data.\n\nEmail: ${email}`);
  return `mailto:${SUPPORT_EMAIL}?subject=${subject}&body=${body}`;
}
