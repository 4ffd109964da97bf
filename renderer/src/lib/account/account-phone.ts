import { account } from "#common/api/account.ts";
import type { AnswerOf } from "#common/api/endpoint.ts";
import { call } from "../api/call.ts";

/** The wording that the student agrees to or refuses. */
const SMS_CONSENT_VERSION = "sms-promo-2026-11";

type Answer = AnswerOf<typeof account.identity>;

/** The phone number of the account, whether the student is to be asked for one, and what may be sent to it. */
export type AccountIdentity = Answer & Required<Pick<Answer, "phone" | "phonePrompt">>;

/** Null when it can't be had. */
export async function getAccountIdentity(context = "app"): Promise<AccountIdentity | null> {
  const identity = await call(account.identity, { query: { context } }).catch(() => null);
  return identity?.phone && identity.phonePrompt ? (identity as AccountIdentity) : null;
}

/** Whether study tips and offers may be sent; codes always are. */
export const promotionalSmsOn = (identity: AccountIdentity | null) =>
  identity?.preferences.some(
    ({ channel, category, consent, withdrawn_at }) =>
      channel === "sms" && category === "promotional" && consent && !withdrawn_at,
  ) ?? false;

/** False when the account doesn't know of it. */
export async function setPromotionalSms(consent: boolean) {
  const preferences = [{ channel: "sms", category: "promotional", consent }];
  try {
    await call(account.preferences, {
      body: { preferences, source: "desktop:settings", consentVersion: SMS_CONSENT_VERSION },
    });
    return true;
  } catch {
    return false;
  }
}
