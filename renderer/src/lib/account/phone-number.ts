export const NOT_A_NUMBER =
  "Enter a valid number, like 0803 123 4567. Outside Nigeria? Start with + and your country code.";

const NIGERIAN = /^\+234[789]\d{9}$/;
const FOREIGN = /^\+(?!234)[1-9]\d{7,14}$/;

/** Converts any spelling of a phone number to "+2348031234567"; null if it isn't one. */
export function normalisePhone(text?: string | null) {
  const number = international((text ?? "").trim());
  return NIGERIAN.test(number) || FOREIGN.test(number) ? number : null;
}

function international(text: string) {
  const digits = text.replace(/\D/g, "");
  const isInternational = /^(\+|00)/.test(text);
  const number = text.startsWith("00") ? digits.slice(2) : digits;
  if (isInternational || number.startsWith("234")) return `+${number}`;
  // A Nigerian number without the country code, and perhaps without the leading 0.
  return /^(0\d{10}|\d{10})$/.test(number) ? `+234${number.slice(-10)}` : "";
}

/** "0803 123 4567" for a Nigerian number, which is stored as "+2348031234567"; any other one as it is. */
export const formatPhoneForDisplay = (number: string) =>
  number.replace(/^\+234(\d{3})(\d{3})(\d{4})$/, "0$1 $2 $3");
