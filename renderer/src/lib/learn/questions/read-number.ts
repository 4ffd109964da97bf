const DECIMAL = String.raw`-?(?:\d+(?:\.\d+)?|\.\d+)`;
const SCIENTIFIC = new RegExp(String.raw`^(${DECIMAL})\s*[x*]\s*10\s*\^?\s*\(?(-?\d+)\)?$`);
const MIXED = /^(-?)(\d+)\s+(\d+)\s*\/\s*(\d+)$/;
const FRACTION = new RegExp(String.raw`^(${DECIMAL})\s*\/\s*(${DECIMAL})$`);
const PLAIN = new RegExp(`^${DECIMAL}$`);
/** The currency before a sum, which most keyboards can only write as "N". */
export const NAIRA = /^\s*[₦N]\s*(?=\d)/i;

/** Parses a number as students type it, such as "1,200", "3/4" or "2 x 10^3". Returns NaN if it isn't one. */
export function readNumber(typed: string, unit = "") {
  const text = tidy(withoutUnit(typed.trim(), unit));
  const value = scientific(text) ?? mixed(text) ?? fraction(text) ?? decimal(text);
  return Number.isFinite(value) ? value : Number.NaN;
}

const withoutUnit = (text: string, unit: string) =>
  unit && text.toLowerCase().endsWith(unit.toLowerCase()) ? text.slice(0, -unit.length) : text;

const tidy = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/[−–]/g, "-")
    .replaceAll("×", "x")
    // Remove commas between thousands.
    .replace(/(?<=\d),(?=\d{3}(?!\d))/g, "")
    .replace(/^\+/, "");

function scientific(text: string) {
  const [, mantissa, exponent] = SCIENTIFIC.exec(text) ?? [];
  return exponent === undefined ? undefined : Number(`${mantissa}e${exponent}`);
}

function mixed(text: string) {
  const [, sign, whole, numerator, denominator] = MIXED.exec(text) ?? [];
  if (!Number(denominator)) return undefined;
  return (sign ? -1 : 1) * (Number(whole) + Number(numerator) / Number(denominator));
}

function fraction(text: string) {
  const [, numerator, denominator] = FRACTION.exec(text) ?? [];
  return denominator === undefined ? undefined : Number(numerator) / Number(denominator);
}

function decimal(text: string) {
  const digits = text.replace(/\s+/g, "");
  return PLAIN.test(digits) ? Number(digits) : Number.NaN;
}
