import { phoneSignIn } from "#common/api/phone-sign-in.ts";
import type { CodeSent } from "~/lib/account/account-phone.ts";
import { NOT_A_NUMBER, normalisePhone } from "~/lib/account/phone-number.ts";
import { finishPhoneSignIn, sendSignInCode } from "~/lib/account/phone-sign-in.ts";
import { call, errorResponse } from "~/lib/api/call.ts";

export interface WaitingCode extends Pick<CodeSent, "resendAfterSeconds" | "devCode"> {
  sentTo: string;
  /** The reason if no new code was sent because an earlier one is still valid. */
  notice?: string;
}

/** Signs in with the phone number alone. If the server requires a code, has it sent and resolves to its details. */
export async function signUpByPhone(phone: string): Promise<WaitingCode | null> {
  const { success, error, code, ...session } = await call(phoneSignIn.direct, { body: { phone } }).catch(
    errorResponse(phoneSignIn.direct),
  );
  if (code === "PHONE_LOGIN_REQUIRES_OTP") return sendCode(phone);
  if (!success) throw new Error(error || "Could not sign up with this number");
  finishPhoneSignIn(session, phone);
  return null;
}

export async function sendCode(phone: string): Promise<WaitingCode> {
  const sentTo = normalisePhone(phone);
  if (!sentTo) throw new Error(NOT_A_NUMBER);
  const sent = await sendSignInCode(sentTo);
  if (sent.ok) return { sentTo, ...sent };
  const { code, retryAfterSeconds, message } = sent;
  if (code !== "OTP_COOLDOWN" || !retryAfterSeconds) throw new Error(message);
  return { sentTo, resendAfterSeconds: retryAfterSeconds, notice: message };
}
