/** TeX commands, each followed by its character. */
export const SIGNS = new Map(
  [
    "times× div÷ pm± mp∓ cdot· ast* circ∘ degree° prime′ infty∞ int∫ sum∑ prod∏ partial∂ nabla∇",
    "lt< gt> le≤ leq≤ leqslant≤ ge≥ geq≥ geqslant≥ ne≠ neq≠ approx≈ equiv≡ cong≅ sim∼ propto∝",
    "to→ rightarrow→ longrightarrow→ leftarrow← leftrightarrow↔ rightleftharpoons⇌ uparrow↑ downarrow↓",
    "Rightarrow⇒ Longrightarrow⇒ implies⇒ Leftrightarrow⇔ iff⇔ mapsto↦ therefore∴ because∵",
    "in∈ notin∉ cap∩ cup∪ subset⊂ subseteq⊆ supset⊃ supseteq⊇ emptyset∅ varnothing∅ setminus∖",
    "land∧ wedge∧ lor∨ vee∨ neg¬ lnot¬ forall∀ exists∃ oplus⊕ otimes⊗ ominus⊖ odot⊙ star⋆ bullet•",
    "angle∠ perp⊥ parallel∥ triangle△ square□ Box□ mid| vert| lvert| rvert| colon: dots… ldots… cdots…",
    "alphaα betaβ gammaγ deltaδ epsilonε varepsilonε zetaζ etaη thetaθ kappaκ lambdaλ muμ nuν xiξ piπ rhoρ",
    "sigmaσ tauτ phiφ varphiφ chiχ psiψ omegaω GammaΓ DeltaΔ ThetaΘ LambdaΛ PiΠ SigmaΣ PhiΦ PsiΨ OmegaΩ",
    "imathi jmathj ellℓ lbrace{ rbrace}",
  ]
    .flatMap((line) => line.split(" "))
    .map((entry) => [`\\${entry.slice(0, -1)}`, entry.slice(-1)]),
);

/**
 * TeX commands with arguments. A parameter with a default value is the argument in "[…]", which may be missing.
 * Commands that are in neither list are shown by name, such as "sin".
 */
export const COMMANDS: Record<string, (...read: string[]) => string> = {
  "\\frac": fraction,
  "\\dfrac": fraction,
  "\\tfrac": fraction,
  "\\sqrt": (radicand, index = "") => `${index && GAP + script("^", index)}√${inBrackets(radicand, SIGN)}`,
  "\\binom": (n, r) => `${GAP}${script("^", n)}C${script("_", r)}`,
  "\\pmod": (modulus) => ` (mod ${modulus})`,
  "\\bmod": () => " mod ",
  "\\bar": (text) => named("bar", text),
  "\\overline": (text) => named("bar", text),
  "\\dot": (text) => named("dot", text),
  "\\vec": vector,
  "\\overrightarrow": vector,
  "\\xrightarrow": (above, below = "") => `→${script("^", above)}${script("_", below)}`,
  "\\overset": (above, base) => base + script("^", above),
  "\\stackrel": (above, base) => base + script("^", above),
  "\\underset": (below, base) => base + script("_", below),
  "\\hspace": (_width) => " ",
};

const PLAIN = "0123456789+-−∘′";
const SMALL = { "^": "⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻°′", _: "₀₁₂₃₄₅₆₇₈₉₊₋₋∘′" };

/** Returns an exponent or index, in small digits if possible. */
export function script(sign: "^" | "_", text: string): string {
  const small = [...text].map((character) => SMALL[sign][PLAIN.indexOf(character)]);
  if (small.every(Boolean)) return small.join("");
  // The "th" of "nth", and states of substances, as in "H₂O(l)".
  const [, digits = "", rest] = /^(\d*)(st|nd|rd|th|\((?:s|l|g|aq)\))$/.exec(text) ?? [];
  if (rest) return script(sign, digits) + rest;
  return sign + inBrackets(text, sign === "^" ? SIGN : WORD) + GAP;
}

function fraction(top: string, bottom: string) {
  const isDerivative = /^[dΔ∂]/.test(top) && /^[dΔ∂]\p{L}[²³]?$/u.test(bottom);
  return `${GAP}${inBrackets(top, PRODUCT)}/${isDerivative ? bottom : inBrackets(bottom, FACTOR)}`;
}

/** Accents become words, because screen readers skip the characters for them, or misread the number. */
const named = (name: string, text: string) => `${GAP}${name} ${inBrackets(text, WORD)}`;

/** Only longer names need the word: AB is also a length. */
function vector(text: string) {
  return text.length > 1 ? named("vector", text) : text;
}

const inBrackets = (text: string, allowed: RegExp) => (!text || allowed.test(text) ? text : `(${text})`);

/* What needs no brackets after "√" and "^", after a word or "_", above a fraction line, and below it. */
const SIGN = /^(?:[\d.,]+|.|\([^()]*\))$/u;
const WORD = /^(?:[\p{L}\p{N}]+|.|\([^()]*\))$/u;
const PRODUCT = /^[+−-]?(?:[^\s+−/()-]|\([^()]*\))+$/u;
/** Four letters or more are a word, fewer are a product. */
const FACTOR = /^√?(?:[\d.,]+|\p{L}|\p{L}{4,}|\([^()]*\))(?:[⁰-₉²³¹°′!]|[\^_](?:\w+|\([^()]*\)))*$/u;

/** Becomes a blank where letters or numbers would meet, as in "4 1/2" and "√3 x". A private-use character. */
export const GAP = "\uE000";

export const withGaps = (text: string) =>
  text
    // No blank in "1/2x", "^nC₂" and "Δt".
    .replace(/(?<=\d\/\d+)\uE000(?=\p{L})|(?<=(?:^|[\s(=+-])\^\w+)\uE000|(?<=[Δ∂]) (?=\p{L}(?!\p{L}))/gu, "")
    .replace(/(?<=[\p{L}\p{N})\]°′!])\uE000+(?=[\p{L}\d([∠∫∑]|[⁰¹²³⁴-⁹]*[√C])/gu, " ")
    .replaceAll(GAP, "");
