/** A piece of a text: words in one style, or a formula. */
export type InlineRun = { t: "text"; v: string; bold?: true; italic?: true } | { t: "math"; tex: string };

/**
 * The pieces of a text of the learning content: `**` is bold, `*` italic, and `\(…\)` holds TeX. A style that
 * is never closed stays on to the end.
 */
export function parseInline(md: string): InlineRun[] {
  const runs: InlineRun[] = [];
  const style: { bold?: true; italic?: true } = {};
  // Every second piece of each split is what stood between the delimiters.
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

/** The words of a text, with its formulas as one would say them. */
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

/** The words and, at every second place, the formulas between them. One walk, however often a formula begins. */
function splitMath(md: string) {
  const pieces: string[] = [];
  let done = 0;
  for (let start = md.indexOf("\\("); start !== -1; start = md.indexOf("\\(", done)) {
    // An empty formula is none.
    const end = md.indexOf("\\)", start + 3);
    if (end === -1) break;
    pieces.push(md.slice(done, start), md.slice(start + 2, end));
    done = end + 2;
  }
  return [...pieces, md.slice(done)];
}

/** What stands around other formulas, innermost first: each pass reads one more level. */
const AROUND: [RegExp, string][] = [
  [/\\[dt]?frac\{([^{}]*)\}\{([^{}]*)\}/g, " $1 over $2 "],
  // A single sign needs no braces.
  [/\\([dt]?frac) *(\d)/g, "\\$1{$2}"],
  [/\\[dt]?frac\{([^{}]*)\} *(\w|\\[a-z]+)/gi, " $1 over $2 "],
  [/\\sqrt *(\d)/g, " root $1 "],
  [/\\sqrt\[([^[\]]*)\]\{([^{}]*)\}/g, " the $1 root of $2 "],
  [/\\sqrt\{([^{}]*)\}/g, " root $1 "],
  [/\\(?:text|mathrm|mathbf)\{([^{}]*)\}/g, "$1"],
  [/\^\{([^{}]*)\}/g, " to the power $1 "],
  [/_\{([^{}]*)\}/g, " sub $1 "],
];
const LEVELS = 4;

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

/** A formula as one would say it. */
export function spoken(tex: string) {
  const rules = [...Array.from({ length: LEVELS }, () => AROUND).flat(), ...SIGNS];
  const words = rules.reduce((text, [pattern, words]) => text.replace(pattern, words), tex);
  return words.replace(/\s+/g, " ").trim();
}
