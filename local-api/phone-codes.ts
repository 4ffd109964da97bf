import { randomInt } from "node:crypto";
import { OTP_ERROR_MESSAGES, type OtpError } from "#common/otp-errors.ts";
import { httpError } from "./http-error.ts";
import type { Store } from "./store.ts";

const COOLDOWN_S = 45;
const VALID_MS = 600_000;
const HOUR_MS = 3_600_000;
const CODES_AN_HOUR = 5;
const TRIES = 5;

const PHONE_NUMBER = /^\+(234[789]\d{9}|(?!234)[1-9]\d{7,14})$/;

interface SentCode {
  code: string;
  sentAt: number[];
  tries: number;
}

export type PhoneCodes = ReturnType<typeof phoneCodesIn>;

/** Codes for phone numbers. A real server sends them by text message; this one returns them to the application. */
export function phoneCodesIn(store: Store, isTrial: boolean) {
  const codes = store.collection<SentCode>("phone-codes");
  function valid(phone: string) {
    if (!PHONE_NUMBER.test(phone)) throw otpError("PHONE_INVALID");
    return phone;
  }
  return {
    valid,
    send(phone: string) {
      valid(phone);
      const now = Date.now();
      const sentAt = (codes.get(phone)?.sentAt ?? []).filter((at) => now - at < HOUR_MS);
      const waitS = Math.ceil(COOLDOWN_S - (now - (sentAt.at(-1) ?? 0)) / 1000);
      // Trials text no codes. Whoever goes back a step needs a new one, as only that is shown on the screen.
      if (!isTrial && waitS > 0) throw otpError("OTP_COOLDOWN", waitS);
      if (!isTrial && sentAt.length >= CODES_AN_HOUR) throw otpError("OTP_HOURLY_LIMIT");
      const code = String(randomInt(1_000_000)).padStart(6, "0");
      codes.put(phone, { code, sentAt: [...sentAt, now], tries: 0 });
      return { resendAfterSeconds: COOLDOWN_S, _devCode: code };
    },
    /** Each code works once. */
    check(phone: string, code: string) {
      const sent = codes.get(phone);
      if (!/^\d{6}$/.test(code)) throw otpError("OTP_FORMAT");
      if (!sent?.code || Date.now() - (sent.sentAt.at(-1) ?? 0) > VALID_MS) throw otpError("OTP_EXPIRED");
      if (sent.tries >= TRIES) throw otpError("OTP_TOO_MANY_ATTEMPTS");
      if (sent.code !== code) {
        codes.put(phone, { ...sent, tries: sent.tries + 1 });
        throw otpError("OTP_INCORRECT");
      }
      codes.put(phone, { ...sent, code: "" });
    },
  };
}

export const otpError = (code: OtpError, retryAfterSeconds?: number) =>
  httpError(400, { code, error: OTP_ERROR_MESSAGES[code], retryAfterSeconds });
