import { escapeLooseSigns } from "../rich-text/clean-html.ts";
import { unescapeHtml } from "../rich-text/escape-html.ts";

const PLAIN = "0123456789+-−";
const RAISED = "⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻";
const LOWERED = "₀₁₂₃₄₅₆₇₈₉₊₋₋";

/** TeX commands that would change the meaning if they were dropped, each followed by its character. */
const SIGNS = new Map(
  [
    "times× div÷ pm± cdot· sqrt√ circ° infty∞ int∫ sum∑ angle∠ to→ rightarrow→ rightleftharpoons⇌",
    "dots… ldots… cdots… Rightarrow⇒ longrightarrow→ emptyset∅ sim∼",
    "lt< gt> le≤ leq≤ ge≥ geq≥ ne≠ neq≠ approx≈ equiv≡ in∈ cap∩ cup∪",
    "alphaα betaβ thetaθ lambdaλ muμ piπ omegaω DeltaΔ OmegaΩ",
  ]
    .flatMap((line) => line.split(" "))
    .map((entry) => [entry.slice(0, -1), entry.slice(-1)]),
);

/** Returns a question as one line of plain text, for lists. */
export const questionPreview = (html: string) =>
  unescapeHtml(
    escapeLooseSigns(html)
      .replace(/\\begin\{(\w*matrix)\}[\s\S]*?\\end\{\1\}/g, "[matrix]")
      .replace(/\\(begin|end)\{\w+\}|\\\\|&(?==)/g, " ")
      .replace(/<sup>([\d+−-]+)<\/sup>|\^\{([\d+−-]+)\}|\^(\d)/g, (...found) => written(found, RAISED))
      .replace(/<sub>(\d+)<\/sub>|_\{(\d+)\}|_(\d)/g, (...found) => written(found, LOWERED))
      .replace(/<\/?(u|em|strong|i|b|span)\b[^>]*>/gi, "")
      .replace(/<\/?[a-z][^>]*>/gi, " ")
      // The space keeps 4½ from becoming 41/2.
      .replace(/(?<=\d)(?=\\[dt]?frac)/g, " ")
      .replace(
        /\\[dt]?frac\{([^{}]*)\}\{([^{}]*)\}/g,
        (_, top, bottom) => `${inBrackets(top)}/${inBrackets(bottom)}`,
      )
      .replace(/\^\{([^{}\\]{2,})\}/g, "^($1)")
      .replace(/\\(sin|cos|tan|log|ln)\b/g, "$1 ")
      .replace(/\^?\\([a-z]+)/gi, (_command, name) => SIGNS.get(name) ?? "")
      .replace(/\\[,;: ]/g, " ")
      .replace(/\\[()[\]]|\$\$|(?<!\\)[{}]/g, "")
      .replace(/\\(?=[%{}])/g, ""),
  )
    .replace(/\s+/g, " ")
    .replace(/ (?=[₀-₉])/g, "")
    .trim();

/** Adds brackets to a sum or product, so that (x + 1)/2 doesn't become x + 1/2. */
const inBrackets = (term: string) => (/.([+−-]|\\(times|div|pm)\b)/.test(term) ? `(${term})` : term);

const written = ([, ...groups]: string[], signs: string) =>
  [...(groups.find(Boolean) ?? "")].map((sign) => signs[PLAIN.indexOf(sign)]).join("");
