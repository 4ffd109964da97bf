/** A piece of a text: words in one style, or a formula. */
export type InlineRun = { t: "text"; v: string; bold?: true; italic?: true } | { t: "math"; tex: string };

/**
 * Parses the inline markup of lessons: `**` is bold, `*` italic, and `\(…\)` holds TeX. A style that is never
 * closed lasts to the end.
 */
export function parseInline(md: string): InlineRun[] {
  const runs: InlineRun[] = [];
  const style: { bold?: true; italic?: true } = {};
  // Every second piece is a formula.
  for (const [at, piece] of splitMath(md).entries()) {
    if (at % 2 === 1) {
      runs.push({ t: "math", tex: piece.trim() });
      continue;
    }
    for (const words of piece.split(/(\*\*?)/)) {
      if (words === "**") toggle(style, "bold");
      else if (words === "*") toggle(style, "italic");
      else if (words !== "") runs.push({ t: "text", v: words, ...style });
    }
  }
  return runs;
}

/** Returns a text without markup, with its formulas in words. */
export const plain = (md: string) =>
  parseInline(md)
    .map((run) => (run.t === "math" ? spoken(run.tex) : run.v))
    .join("")
    .replace(/\s+/g, " ")
    .trim();

function toggle(style: { bold?: true; italic?: true }, mark: "bold" | "italic") {
  if (style[mark]) delete style[mark];
  else style[mark] = true;
}

/** Splits a text so that every second piece is a formula, in linear time even if many formulas are never closed. */
function splitMath(md: string) {
  const pieces: string[] = [];
  let done = 0;
  for (let start = md.indexOf("\\("); start !== -1; start = md.indexOf("\\(", done)) {
    // Start after the first character: a formula can't be empty.
    const end = md.indexOf("\\)", start + 3);
    if (end === -1) break;
    pieces.push(md.slice(done, start), md.slice(start + 2, end));
    done = end + 2;
  }
  return [...pieces, md.slice(done)];
}

/** Commands that may contain other formulas. Each pass replaces the innermost level. */
const AROUND: [RegExp, string | typeof quotient][] = [
  [/\^(\{\\circ\}|\\circ)/g, "°"],
  [/\\[dt]?frac\{([^{}]*)\}\{([^{}]*)\}/g, quotient],
  // A single digit needs no braces.
  [/\\([dt]?frac) *(\d)/g, "\\$1{$2}"],
  [/\\[dt]?frac\{([^{}]*)\} *(\w|\\[a-z]+)/gi, quotient],
  [/\\sqrt *(\d)/g, " root $1 "],
  [/\\sqrt\[([^[\]]*)\]\{([^{}]*)\}/g, " the $1 root of $2 "],
  [/\\sqrt\{([^{}]*)\}/g, " root $1 "],
  [/\\(?:text|mathrm|mathbf)\{([^{}]*)\}/g, "$1"],
  [/\^\{([^{}]*)\}/g, " to the power $1 "],
  [/_\{([^{}]*)\}/g, " sub $1 "],
];
const LEVELS = 4;

/** Puts sums in brackets, which voices mark with a pause: "4 over (3 - root 5)". */
function quotient(_: string, ...parts: string[]) {
  const [above, below] = parts
    .slice(0, 2)
    .map((part) => (/\S *[+−-]/.test(part) ? `(${part.trim()})` : part));
  return ` ${above} over ${below} `;
}

const SIGNS: [RegExp, string][] = [
  [/\^(\w)/g, " to the power $1 "],
  [/_(\w)/g, " sub $1 "],
  [/\\times/g, " times "],
  [/\\div/g, " divided by "],
  [/\\neq/g, " is not equal to "],
  [/\\(?:left|right|[,;!]|quad|displaystyle)/g, " "],
  [/\\([a-zA-Z]+)/g, " $1 "],
  [/[{}\\]/g, " "],
];

/** Returns a formula in words, as it is read aloud. */
export function spoken(tex: string) {
  const rules = [...Array.from({ length: LEVELS }, () => AROUND).flat(), ...SIGNS];
  const words = rules.reduce((text, [pattern, words]) => text.replace(pattern, words as string), tex);
  return words.replace(/\s+/g, " ").trim();
}
