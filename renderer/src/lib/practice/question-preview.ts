import { escapeLooseSigns } from "../rich-text/clean-html.ts";
import { unescapeHtml } from "../rich-text/escape-html.ts";
import { fillGaps, formulaWithGaps, script } from "../rich-text/plain-formula.ts";

/** Returns a question as one line of plain text, for lists. */
export const questionPreview = (html: string) =>
  fillGaps(
    textOf(html)
      // Every second piece is a formula. In TeX, `\\[` is a line break.
      .split(/(?<!\\)\\[()[\]]|\$\$/)
      .map((piece, at) => (at % 2 === 1 ? formulaWithGaps(piece) : withoutTex(piece)))
      .join(""),
  ).trim();

const textOf = (html: string) =>
  unescapeHtml(
    escapeLooseSigns(html)
      .replace(/[\r\n\t]/g, " ")
      .replace(/<\/?(u|em|strong|i|b|span)\b[^>]*>/gi, "")
      .replace(/<sup>([^<]*)<\/sup>/g, (_, text) => script("^", text.trim()))
      .replace(/<sub>([^<]*)<\/sub>/g, (_, text) => script("_", text.trim()))
      .replace(/<\/?[a-z][^>]*>/gi, " "),
  );

/** Some of the server's questions have formulas without delimiters. */
function withoutTex(text: string) {
  const scripted = text
    .replaceAll("\\%", "%")
    .replace(/(?<=[a-z\d)])([_^])\{?([+−-]?\d+)\}?/gi, (_, sign, digits) => script(sign, digits));
  const hasCommand = /\\([dt]?frac|sqrt|times|div|pm|circ|pi|theta|sin|cos|tan|log)(?![a-z])/.test(scripted);
  return hasCommand ? formulaWithGaps(scripted.replace(/&|(?<=[a-z])-(?=[a-z])/gi, "\\$&")) : scripted;
}
