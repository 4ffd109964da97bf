import { escapeLooseSigns } from "../rich-text/clean-html.ts";
import { unescapeHtml } from "../rich-text/escape-html.ts";

/** Returns a question as one line of plain text, for lists. */
export const questionPreview = (html: string) =>
  textOf(html)
    // Every second piece is a formula. In TeX, `\\[` is a line break.
    .split(/(?<!\\)\\[()[\]]|\$\$/)
    .map((piece, at) => (at % 2 === 1 ? plainFormula(piece) : withoutTex(piece)))
    .join("")
    // Formulas have tabs where letters or numbers might run together: "4 1/2", "√3 x", "2^x 3^y".
    .replace(/(?<=[\p{L}\p{N})])\t+(?=[\p{L}\d(])/gu, " ")
    .replaceAll("\t", "")
    .replace(/\s+/g, " ")
    .trim();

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
  return hasCommand ? plainFormula(scripted) : scripted;
}

/** Returns TeX as plain text, with brackets where the meaning needs them, as in "4/(3 - √5)". */
function plainFormula(tex: string) {
  const simplified = tex
    .replace(/\\begin\{(\w*matrix)\}.*?\\end\{\1\}/g, "[matrix]")
    .replace(/\\(begin|end)\{[^}]+\}(\{[clr|]+\})?|&/g, " ")
    .replace(/ ?\\\\/g, "; ")
    .replace(/\\([,:; ]|q?quad(?![a-z]))|~/g, " ")
    // A root's index is written before it: ³√x.
    .replace(/\\sqrt\[(\w+)\]/g, " ^{$1}\\sqrt")
    .replace(/\\(left|right|text|math[a-z]+|operatorname|displaystyle|vec|hat|overrightarrow)(?![a-z])/g, "");
  // In reverse order, so that `pop` returns the next token.
  return readUntil("", simplified.match(/\\[a-z]+|\\?./gi)?.reverse() ?? []);
}

function readUntil(end: string, tokens: string[]) {
  let text = "";
  for (let token = tokens.pop(); token !== undefined && token !== end; token = tokens.pop())
    text += read(token, tokens);
  return text;
}

function read(token: string, tokens: string[]): string {
  if (token === "{") return readUntil("}", tokens);
  if (token === "}") return "";
  if (token === "^" || token === "_") return script(token, argument(tokens));
  if (/^\\[dt]?frac$/.test(token)) return fraction(argument(tokens), argument(tokens));
  if (token === "\\sqrt") return `√${inBrackets(argument(tokens), SINGLE)}\t`;
  if (token === "\\pmod") return ` (mod ${argument(tokens)})`;
  if (/^\\[a-z]/i.test(token)) return SIGNS.get(token.slice(1)) ?? readNamed(token.slice(1), tokens);
  return token.replace("\\", "");
}

/** Reads a group, a command with its arguments, or one sign. */
function argument(tokens: string[]) {
  while (tokens.at(-1) === " ") tokens.pop();
  return read(tokens.pop() ?? "", tokens).trim();
}

/** Reads a function or an unknown command with its scripts and arguments, as in "log₁₀ (x/y)". */
function readNamed(name: string, tokens: string[]) {
  let text = `\t${name}`;
  while (/^[_^]$/.test(tokens.at(-1) ?? "")) text += read(tokens.pop() ?? "", tokens);
  while (/^(\{|\\[dt]?frac)$/.test(tokens.findLast((token) => token !== " ") ?? ""))
    text += ` ${inBrackets(argument(tokens), TERM)}`;
  return tokens.at(-1) === "(" ? text : `${text}\t`;
}

function fraction(top: string, bottom: string) {
  const text = `${inBrackets(top, TERM)}/${inBrackets(bottom, FACTOR)}`;
  // "1/2x" is clear, as 1/(2x) has brackets.
  return /^\d+\/\d+$/.test(text) ? `\t${text}` : `\t${text}\t`;
}

const PLAIN = "0123456789+-−∘′";
const SMALL = { "^": "⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻°′", _: "₀₁₂₃₄₅₆₇₈₉₊₋₋" };

/** Returns an exponent or index, in small digits if possible. */
function script(sign: "^" | "_", text: string) {
  const small = [...text].map((character) => SMALL[sign][PLAIN.indexOf(character)]);
  if (small.every(Boolean)) return small.join("");
  if (/^(st|nd|rd|th)$/.test(text)) return text;
  return `${sign}${inBrackets(text, sign === "^" ? SINGLE : TERM)}\t`;
}

const inBrackets = (text: string, allowed: RegExp) => (allowed.test(text) ? text : `(${text})`);

/** Needs no brackets after "√" and "^". */
const SINGLE = /^([\d.,]+|.|\([^()]*\))$/u;
/** Needs no brackets below a fraction line: "2", "x²", "√3", "dx". */
const FACTOR = /^(√?([\d.,]+|d?\p{L})([°!¹²³⁰-₉]|\^\p{L})*|\([^()]*\))$/u;
/** Needs no brackets above a fraction line, after "_" and after a name. */
const TERM = /^(-?[\p{L}\p{N}√^_.,!°()]+|.)$/u;

/** TeX commands, each followed by its character. Others are shown by name. */
const SIGNS = new Map(
  [
    "times× div÷ pm± cdot· circ∘ prime′ infty∞ int∫ sum∑ partial∂ angle∠ triangle△ square□ parallel∥ perp⊥",
    "lt< gt> le≤ leq≤ ge≥ geq≥ ne≠ neq≠ approx≈ equiv≡ sim∼ dots… ldots… cdots… otimes⊗ oplus⊕ mid|",
    "to→ rightarrow→ longrightarrow→ xrightarrow→ Rightarrow⇒ rightleftharpoons⇌ land∧ lor∨ neg¬ lnot¬",
    "in∈ notin∉ cap∩ cup∪ subset⊂ subseteq⊆ emptyset∅ alphaα betaβ gammaγ deltaδ epsilonε varepsilonε",
    "thetaθ lambdaλ muμ piπ rhoρ sigmaσ phiφ omegaω DeltaΔ SigmaΣ OmegaΩ",
  ]
    .flatMap((line) => line.split(" "))
    .map((entry) => [entry.slice(0, -1), entry.slice(-1)]),
);
