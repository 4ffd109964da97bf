const UNIT =
  "[%°]|(?:[kcdmnpµμMG]?(?:[mgsVAWJNCFHTKLlΩ]|Hz|Pa|eV|mol)|min|h|hours?|minutes?|seconds?)(?![\\p{L}])";

/** Matches tags (to skip them) and blanks between a number or formula and its unit. */
const TAG_OR_BLANK = new RegExp(`<(?:"[^"]*"|'[^']*'|[^'">])*>|(?<=[\\d\\uE001]) (?=${UNIT})`, "gu");

/** Prevents line breaks in "6 Ω" and "12 cm". Expects HTML with escaped loose signs. */
export const keepUnits = (html: string) =>
  html.replace(TAG_OR_BLANK, (found) => (found === " " ? "\u00a0" : found));

/** Prevents line breaks in "x² − 6x + 8 = 0", for headings, which are short enough. */
export const keepEquations = (heading: string) =>
  keepUnits(heading).replace(/ (?=[=+−×÷±] )|(?<=[=+−×÷±]) /g, "\u00a0");
