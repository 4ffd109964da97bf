import { escapeLooseSigns } from "~/lib/rich-text/clean-html.ts";
import { withoutDollars } from "~/lib/tutor/dollar-formulas.ts";
import { inBundles } from "./pictures.ts";

/** Previews that an older formula renderer left in the questions. */
const PREVIEW = '[id^="MJXp-"]';

/**
 * Gives every formula in a text of the question bank the delimiters that the formula renderer expects, also if it has
 * none. The result is unsafe HTML: show it with `richText`.
 */
export function fixMathContent(html: string | null | undefined) {
  if (!html) return "";
  // Scripts don't run and images don't load inside a template.
  const template = document.createElement("template");
  template.innerHTML = escapeLooseSigns(html);
  const { content } = template;
  for (const formula of content.querySelectorAll<HTMLScriptElement>('script[type^="math/tex"]')) {
    const before = previousOf(formula);
    if (before instanceof Element && before.matches(PREVIEW)) before.remove();
    const tex = (formula.textContent ?? "").replaceAll("&lt;", "<");
    formula.replaceWith(formula.type.includes("display") ? `\\[${tex}\\]` : `\\(${tex}\\)`);
  }
  for (const preview of content.querySelectorAll(PREVIEW)) preview.remove();
  for (const image of content.querySelectorAll('img[src^="images/"]'))
    image.setAttribute("src", inBundles(image.getAttribute("src") ?? ""));
  _wrapBareLatexNodes(content);
  return template.innerHTML;
}

/** Returns the previous sibling, skipping whitespace. */
function previousOf(node: Node) {
  let before = node.previousSibling;
  while (before instanceof Text && before.data.trim() === "") before = before.previousSibling;
  return before;
}

const COMMANDS =
  "frac sqrt int oint iint sum prod lim alpha beta gamma delta theta pi sigma omega mu lambda nu xi phi psi chi rho eta " +
  "zeta epsilon varepsilon varphi infty partial nabla forall exists leq geq neq approx equiv times div cdot pm mp vec bar " +
  "hat overline underline log ln exp sin cos tan cot sec csc arctan arcsin arccos sinh cosh tanh text mathrm mathbf " +
  "mathbb mathit";
const COMMAND = new RegExp(String.raw`\\(${COMMANDS.replaceAll(" ", "|")})(?!\w)`);
const SCRIPT = String.raw`[_^](?:\{[^}]+\}|[A-Za-z\d+-]{1,4})`;
const DELIMITER = /\\[()[\]]|\$/;

const GROUP = String.raw`\{(?:[^{}]|\{[^{}]*\})*\}`;
const COMMAND_RUN = String.raw`(?:\\[A-Za-z]+(?:${GROUP})*(?:[_^]\{?[^\s{}<>,;.]{1,40}\}?)*(?:\([^)]{0,80}\))?)+`;
const SCRIPT_RUN = String.raw`\\?[A-Za-z\d]+(?:${SCRIPT})+`;
const SCRIPTS = new RegExp(SCRIPT_RUN, "g");
/** A text with commands may have exponents outside them too: "3 \times 10^8". */
const COMMANDS_AND_SCRIPTS = new RegExp(`${COMMAND_RUN}|${SCRIPT_RUN}`, "g");

/** Adds delimiters to formulas in text nodes that contain none, and replaces single dollar signs around formulas. */
function _wrapBareLatexNodes(root: Node) {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const node = walker.currentNode as Text;
    node.data = withoutDollars(node.data);
    if (DELIMITER.test(node.data)) continue;
    const runs = COMMAND.test(node.data) ? COMMANDS_AND_SCRIPTS : SCRIPTS;
    node.data = node.data.replace(runs, (run) => `\\(${withBraces(run)}\\)`);
  }
}

/** Exponents and indices that need braces: otherwise only their first character is raised or lowered ("10^-3"). */
const LONG_SCRIPT = /([_^])([+-]?\d{2,}|[+-]\d+)/g;
/** The same for ions, which may end with a charge ("SO_4^2-"). In "x^2+ 1" the sign is an operator. */
const SCRIPT_OF_ION = /([_^])(\d+[+-](?![A-Za-z\d])|[+-]?\d{2,}|[+-]\d+)/g;

const withBraces = (run: string) => run.replace(/^[A-Z]/.test(run) ? SCRIPT_OF_ION : LONG_SCRIPT, "$1{$2}");
