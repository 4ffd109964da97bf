import { account } from "#common/api/account.ts";
import type { AnswerOf } from "#common/api/endpoint.ts";
import { phoneSignIn } from "#common/api/phone-sign-in.ts";
import { isRecord } from "#common/is-record.ts";
import { OTP_ERROR_MESSAGES, type OtpError } from "#common/otp-errors.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";

/** The wording that the student agrees to or refuses. */
const SMS_CONSENT_VERSION = "sms-promo-2026-11";
const RESEND_AFTER_S = 45;

type Answer = AnswerOf<typeof account.identity>;

/** The phone number of the account, whether the student is to be asked for one, and what may be sent to it. */
export type AccountIdentity = Answer & Required<Pick<Answer, "phone" | "phonePrompt">>;

export interface PhoneFailure {
  ok: false;
  /** The server's own word for it, or "OFFLINE". */
  code?: string;
  /** A sentence for the student. */
  message: string;
  retryAfterSeconds?: number;
}

export interface CodeSent {
  ok: true;
  resendAfterSeconds: number;
  /** The code itself, from test servers, which send no messages. */
  devCode?: string;
}

/** Null when it can't be had. */
export async function getAccountIdentity(context = "app"): Promise<AccountIdentity | null> {
  const identity = await call(account.identity, { query: { context } }).catch(() => null);
  return identity?.phone && identity.phonePrompt ? (identity as AccountIdentity) : null;
}

/** The server decides by it when to ask again. */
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

/** With `consent`, study tips and offers may be sent to the number from now on. */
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

/** Whether study tips and offers may be sent; codes always are. */
export const promotionalSmsOn = (identity: AccountIdentity | null) =>
  identity?.preferences.some(
    ({ channel, category, consent, withdrawn_at }) =>
      channel === "sms" && category === "promotional" && consent && !withdrawn_at,
  ) ?? false;

/** False when the account doesn't know of it. */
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

export const codeSent = (sent: AnswerOf<typeof phoneSignIn.requestCode>): CodeSent => ({
  ok: true,
  resendAfterSeconds: sent.resendAfterSeconds || RESEND_AFTER_S,
  devCode: sent._devCode,
});

function toPhoneFailure(failure: unknown): PhoneFailure {
  if (failure instanceof ApiError && failure.isNetworkError) {
    const message = "You're offline. Check your connection and try again.";
    return { ok: false, code: "OFFLINE", message };
  }
  const { error, ...refusal } = refusalIn(failure);
  const known = OTP_ERROR_MESSAGES[refusal.code as OtpError];
  return { ok: false, ...refusal, message: known ?? error ?? "Something went wrong. Please try again." };
}

/** What the server says beside its status. */
export function refusalIn(failure: unknown) {
  const data = failure instanceof ApiError && isRecord(failure.data) ? failure.data : {};
  const { code, error, retryAfterSeconds } = data;
  return {
    ...(typeof code === "string" && { code }),
    ...(typeof error === "string" && error !== "" && { error }),
    ...(typeof retryAfterSeconds === "number" && { retryAfterSeconds }),
  };
}
