/**
 * Returns TeX as one line of plain text, with brackets where the meaning needs them, as in "4/(3 − √5)". Screen readers
 * read it in place of the typeset formula.
 */
export const plainFormula = (tex: string) => fillGaps(formulaWithGaps(tex)).trim();

/** Like `plainFormula`, but with tabs where letters or numbers might run together: "4 1/2", "√3 x", "2^x 3^y". */
export function formulaWithGaps(tex: string) {
  const simplified = tex
    .replace(/\s+/g, " ")
    .replace(IN_WORDS, (words) => words.replaceAll("-", "\\-"))
    .replace(/\\begin\{(\w*matrix|array|cases)\}(?:\{[clr|]+\})?(.*?)\\end\{\1\}/g, (_, kind, cells) =>
      matrix(kind, cells),
    )
    .replace(/\\(begin|end)\{[^}]+\}|(?<!\\)&/g, " ")
    .replace(/ ?\\\\/g, "; ")
    .replace(/\\([,:; ]|q?quad(?![a-z]))|~|\\([hv]space|(text)?color|phantom) *\{[^{}]*\}/g, " ")
    // A root's index is written before it: ³√x.
    .replace(/\\sqrt\[(\w+)\]/g, " ^{$1}\\sqrt")
    // Recurring decimals have dots or a bar.
    .replace(/(?<=\.\d*)\\(bar|overline)(?![a-z])/g, "\\dot")
    .replace(LAYOUT, "");
  // In reverse order, so that `pop` returns the next token.
  return readUntil("", simplified.match(/\\[a-z]+|\\?./gi)?.reverse() ?? []);
}

export const fillGaps = (text: string) =>
  text
    .replace(/(?<=[\p{L}\p{N})])\t+(?=[\p{L}\d(])/gu, " ")
    .replaceAll("\t", "")
    .replace(/\s+/g, " ");

/** Words, whose hyphens aren't minus signs. */
const IN_WORDS = /\\(text[a-z]*|mbox) *\{[^{}]*\}/g;

/** Commands that only change the look of what follows. */
const LAYOUT = new RegExp(
  String.raw`\\(?:!|(?:left|right) *\.|(?:${[
    "left|right|middle|[Bb]igg?[lrm]?|(no)?limits|hline|underline|boxed|vec|(wide)?hat|overrightarrow",
    "text(rm|bf|it|sf|tt|normal)?|mbox|math[a-z]+|rm|bf|it|boldsymbol|operatorname",
    "(display|text|script|scriptscript)style",
  ].join("|")})(?![a-zA-Z]))`,
  "g",
);

/** Returns "[1, 2; 3, 4]" for a matrix, and "|1, 2; 3, 4|" for its determinant. */
function matrix(kind: string, cells: string) {
  const [open, close] = { array: ["", ""], cases: ["", ""], vmatrix: ["|", "|"] }[kind] ?? ["[", "]"];
  const rows = cells.split("\\\\").map((row) => row.trim().replace(/ *& */g, ", "));
  return open + rows.filter(Boolean).join("; ") + close;
}

function readUntil(end: string, tokens: string[]) {
  let text = "";
  for (let token = tokens.pop(); token !== undefined && token !== end; token = tokens.pop()) {
    const part = read(token, tokens);
    // 2/(3/4) differs from 2/3/4.
    const isAmbiguous = isFraction(token) && (/\/\s*$/.test(text) || /^[/^]$/.test(next(tokens)));
    text += isAmbiguous ? `(${part.trim()})` : part;
  }
  return text;
}

function read(token: string, tokens: string[]): string {
  if (token === "{") return readUntil("}", tokens);
  if (token === "}") return "";
  if (token === "-") return "−";
  if (token === "^" || token === "_") return script(token, argument(tokens));
  if (isFraction(token)) return fraction(argument(tokens), argument(tokens));
  if (token === "\\sqrt") return `√${inBrackets(argument(tokens), SINGLE)}\t`;
  if (token === "\\binom") return `${script("^", argument(tokens))}C${script("_", argument(tokens))}`;
  // A reaction's conditions, which would run into its products: "→ (heat) CO₂".
  if (token === "\\xrightarrow" && next(tokens) === "{") return `→ (${argument(tokens)}) `;
  if (token === "\\pmod") return ` (mod ${argument(tokens)})`;
  if (token === "\\dot") return argument(tokens).replace(/./g, "$&\u0307");
  if (/^\\[a-z]/i.test(token)) return SIGNS.get(token.slice(1)) ?? readNamed(token.slice(1), tokens);
  return token.replace("\\", "");
}

const isFraction = (token: string) => /^\\[cdt]?frac$/.test(token);

const next = (tokens: string[]) => tokens.findLast((token) => token !== " ") ?? "";

/** Reads a group, a command with its arguments, or one sign. */
function argument(tokens: string[]) {
  while (tokens.at(-1) === " ") tokens.pop();
  return read(tokens.pop() ?? "", tokens).trim();
}

/** Reads a function or an unknown command with its scripts and arguments, as in "log₁₀ (x/y)". */
function readNamed(name: string, tokens: string[]) {
  let text = `\t${name}`;
  while (/^[_^]$/.test(tokens.at(-1) ?? "")) text += read(tokens.pop() ?? "", tokens);
  while (next(tokens) === "{" || isFraction(next(tokens))) text += ` ${inBrackets(argument(tokens), TERM)}`;
  return tokens.at(-1) === "(" ? text : `${text}\t`;
}

function fraction(top: string, bottom: string) {
  const text = `${inBrackets(top, TERM)}/${inBrackets(bottom, FACTOR)}`;
  // "1/2x" is clear, as 1/(2x) has brackets.
  return /^\d+\/\d+$/.test(text) ? `\t${text}` : `\t${text}\t`;
}

/** Many write "30^o" for 30°. */
const PLAIN = "0123456789+-−∘′o";
const SMALL = { "^": "⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻°′°", _: "₀₁₂₃₄₅₆₇₈₉₊₋₋" };

/** Returns an exponent or index, in small digits if possible. */
export function script(sign: "^" | "_", text: string) {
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
const TERM = /^(−?[\p{L}\p{N}\p{M}√^_.,!°()]+|.)$/u;

/** TeX commands, each followed by its character. Others are shown by name. */
const SIGNS = new Map(
  [
    "times× div÷ pm± mp∓ cdot· circ∘ degree° prime′ infty∞ int∫ sum∑ partial∂ angle∠ triangle△ square□",
    "lt< gt> le≤ leq≤ leqslant⩽ ge≥ geq≥ geqslant⩾ ne≠ neq≠ approx≈ equiv≡ cong≅ sim∼ propto∝ parallel∥ perp⊥",
    "dots… ldots… cdots… otimes⊗ oplus⊕ mid| vert| lvert| rvert| to→ rightarrow→ longrightarrow→ xrightarrow→ Rightarrow⇒ Longrightarrow⇒ implies⇒",
    "leftarrow← leftrightarrow↔ Leftrightarrow⇔ iff⇔ uparrow↑ downarrow↓ rightleftharpoons⇌ land∧ wedge∧ lor∨ vee∨ neg¬ lnot¬",
    "in∈ notin∉ cap∩ cup∪ subset⊂ subseteq⊆ supset⊃ supseteq⊇ emptyset∅ varnothing∅ setminus∖ ast∗",
    "alphaα betaβ gammaγ deltaδ epsilonε varepsilonε etaη thetaθ kappaκ lambdaλ muμ nuν piπ rhoρ sigmaσ tauτ phiφ",
    "varphiφ chiχ psiψ omegaω GammaΓ DeltaΔ ThetaΘ LambdaΛ PiΠ SigmaΣ PhiΦ PsiΨ OmegaΩ",
  ]
    .flatMap((line) => line.split(" "))
    .map((entry) => [entry.slice(0, -1), entry.slice(-1)]),
);
