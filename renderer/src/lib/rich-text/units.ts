const UNIT =
  "[%°]|(?:[kcdmnpµμMG]?(?:[mgsVAWJNCFHTKLlΩ]|Hz|Pa|eV|mol)|min|h|hours?|minutes?|seconds?)(?![\\p{L}])";

/** A tag, with whatever its attributes hold; or the blank between a number or a formula and its unit. */
const TAG_OR_BLANK = new RegExp(`<(?:"[^"]*"|'[^']*'|[^'">])*>|(?<=[\\d\\uE001]) (?=${UNIT})`, "gu");

/** Keeps "6 Ω" and "12 cm" on one line, in HTML whose loose signs are escaped. */
export const keepUnits = (html: string) =>
  html.replace(TAG_OR_BLANK, (found) => (found === " " ? "\u00a0" : found));

/** Keeps "x² − 6x + 8 = 0" on one line, too. For headings, which are short and have the room. */
export const keepEquations = (heading: string) =>
  keepUnits(heading).replace(/ (?=[=+−×÷±] )|(?<=[=+−×÷±]) /g, "\u00a0");
