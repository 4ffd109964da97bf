import { account } from "#common/api/account.ts";
import type { ResponseOf } from "#common/api/endpoint.ts";
import { phoneSignIn } from "#common/api/phone-sign-in.ts";
import { isRecord } from "#common/is-record.ts";
import { OTP_ERROR_MESSAGES, type OtpError } from "#common/otp-errors.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { apiErrorText } from "../api/error-text.ts";
import { whyUnreachable } from "../api/why-failed.ts";

/** The wording that the student agrees to or refuses. */
const SMS_CONSENT_VERSION = "sms-promo-2026-11";
const RESEND_AFTER_S = 45;

type Answer = ResponseOf<typeof account.identity>;

/** The account's phone number, whether the student should be asked for one, and the consent to messages. */
export type AccountIdentity = Answer & Required<Pick<Answer, "phone" | "phonePrompt">>;

export interface PhoneFailure {
  ok: false;
  /** The server's error code, or "OFFLINE". */
  code?: string;
  /** A message for the student. */
  message: string;
  retryAfterSeconds?: number;
}

export interface CodeSent {
  ok: true;
  resendAfterSeconds: number;
  /** The code itself, from test servers, which send no messages. */
  devCode?: string;
}

/** Returns null if the server can't be reached. */
export async function getAccountIdentity(context = "app"): Promise<AccountIdentity | null> {
  const identity = await call(account.identity, { query: { context } }).catch(() => null);
  return identity?.phone && identity.phonePrompt ? (identity as AccountIdentity) : null;
}

/** Tells the server that the student was asked, so that it decides when to ask again. */
export const markPhonePromptSeen = () => call(account.phonePromptSeen, { body: {} }).catch(() => {});

export const smsAvailable = () =>
  call(phoneSignIn.capabilities).then(
    (capabilities) => capabilities.smsAvailable === true,
    () => false,
  );

export async function requestLinkCode(
  phone: string,
): Promise<(CodeSent & { alreadyVerified?: true }) | PhoneFailure> {
  try {
    const sent = await call(account.requestCode, { body: { phone, channel: "sms" } });
    return sent.alreadyVerified ? { ok: true, alreadyVerified: true, resendAfterSeconds: 0 } : codeSent(sent);
  } catch (failure) {
    return toPhoneFailure(failure);
  }
}

/** Checks the code and links the number. `consent` allows study tips and offers by message. */
export async function verifyLinkCode(
  phone: string,
  code: string,
  consent: boolean,
): Promise<{ ok: true } | PhoneFailure> {
  try {
    await call(account.verifyCode, { body: { phone, code, ...consentTo(consent, "desktop:phone_verify") } });
    return { ok: true };
  } catch (failure) {
    return toPhoneFailure(failure);
  }
}

/** True if the student has agreed to study tips and offers by message. Codes are always sent. */
export const promotionalSmsOn = (identity: AccountIdentity | null) =>
  identity?.preferences.some(
    ({ channel, category, consent, withdrawn_at }) =>
      channel === "sms" && category === "promotional" && consent && !withdrawn_at,
  ) ?? false;

/** Returns false if the choice couldn't be stored in the account. */
export async function setPromotionalSms(consent: boolean) {
  try {
    await call(account.preferences, { body: consentTo(consent, "desktop:settings") });
    return true;
  } catch {
    return false;
  }
}

const consentTo = (consent: boolean, source: string) => ({
  preferences: [{ channel: "sms", category: "promotional", consent }],
  source,
  consentVersion: SMS_CONSENT_VERSION,
});

export const codeSent = (sent: ResponseOf<typeof phoneSignIn.requestCode>): CodeSent => ({
  ok: true,
  resendAfterSeconds: sent.resendAfterSeconds || RESEND_AFTER_S,
  devCode: sent._devCode,
});

function toPhoneFailure(failure: unknown): PhoneFailure {
  if (failure instanceof ApiError && failure.isNetworkError) {
    const message = whyUnreachable("You're offline. Check your connection and try again.");
    return { ok: false, code: "OFFLINE", message };
  }
  const { error: _, ...refusal } = refusalIn(failure);
  const known = OTP_ERROR_MESSAGES[refusal.code as OtpError];
  return {
    ok: false,
    ...refusal,
    message: known ?? apiErrorText(failure, "Something went wrong. Please try again."),
  };
}

/** The body of the server's error response. */
export function refusalIn(failure: unknown) {
  const data = failure instanceof ApiError && isRecord(failure.data) ? failure.data : {};
  const { code, error, retryAfterSeconds } = data;
  return {
    ...(typeof code === "string" && { code }),
    ...(typeof error === "string" && error !== "" && { error }),
    ...(typeof retryAfterSeconds === "number" && { retryAfterSeconds }),
  };
}
