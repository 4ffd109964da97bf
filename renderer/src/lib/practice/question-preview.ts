import { escapeLooseSigns } from "../rich-text/clean-html.ts";
import { unescapeHtml } from "../rich-text/escape-html.ts";
import { plainFormula } from "./plain-formula.ts";

/** Starts or ends a formula. In TeX, `\\[` is a line break. */
const DELIMITER = /(?<!\\)\\[()[\]]|\$\$/;
/** An exponent or index outside formulas. In TeX, "2^10" would only raise the 1. */
const SCRIPT = /([_^])(?:\{([^{}\\]*)\}|([+−-]?\d+))/g;
/** In programs, "\n" isn't a formula. */
const COMMAND = /\\(?:[a-z]{2}|[%{}])/i;

/** Returns a question as one line of plain text, for lists. */
export const questionPreview = (html: string) =>
  textOf(html)
    .split(DELIMITER)
    // Every second piece is a formula.
    .map((piece, at) => (at % 2 === 1 ? plainFormula(piece) : withoutTex(piece)))
    .join("")
    .replace(/\s+/g, " ")
    .trim();

const textOf = (html: string) =>
  unescapeHtml(
    escapeLooseSigns(html)
      .replace(/<\/?(u|em|strong|i|b|span)\b[^>]*>/gi, "")
      .replace(/<su([pb])>([^<]*)<\/su[pb]>/gi, (_, place, text) => `${place === "p" ? "^" : "_"}{${text}}`)
      .replace(/<\/?[a-z][^>]*>/gi, " "),
  );

/** Some of the server's questions have formulas without delimiters. */
function withoutTex(text: string) {
  const scripted = text.replace(SCRIPT, (_, sign, group, digits) =>
    plainFormula(`${sign}{${group ?? digits}}`),
  );
  return COMMAND.test(scripted) ? plainFormula(scripted) : scripted;
}
