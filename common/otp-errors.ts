/** Messages for rejected phone numbers and codes. */
export const OTP_ERROR_MESSAGES = {
  PHONE_INVALID:
    "Enter a valid number, like 0803 123 4567. Outside Nigeria? Start with + and your country code.",
  PHONE_TAKEN:
    "This number is already on another Vazuzevu account. Use a different number, or sign in to that account.",
  OTP_COOLDOWN: "We just sent a code. You can ask for another in a moment.",
  OTP_HOURLY_LIMIT: "Too many codes requested for this number. Please try again in an hour.",
  OTP_FORMAT: "The code is 6 digits.",
  OTP_INCORRECT: "That code is not right. Check the text message and try again.",
  OTP_EXPIRED: "That code has expired. Ask for a new one.",
  OTP_TOO_MANY_ATTEMPTS: "Too many wrong tries. Ask for a new code.",
  OTP_BUSY: "Checking your last try. Give it a second, then try again.",
  OTP_SEND_FAILED: "We couldn't send the text just now. Please try again in a minute.",
  SMS_UNAVAILABLE: "We can't send text messages right now. Please try again later.",
} as const;

export type OtpError = keyof typeof OTP_ERROR_MESSAGES;
