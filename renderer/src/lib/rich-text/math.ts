import katex from "katex";
import { spoken } from "../learn/inline-markup.ts";
import { escapeHtml, unescapeHtml } from "./escape-html.ts";
import { plainFormula } from "./plain-formula.ts";
import { keepUnits } from "./units.ts";

const OPENER = /\\\(|\\\[|\$\$/;
/** Several times the longest formula of our content. The limit keeps texts with many unclosed formulas fast. */
const MAX_TEX_LENGTH = 2000;
/** `\(…\)` on one line, `\[…\]` and `$$…$$` over several. A single dollar sign is money. */
const PIECE = new RegExp(
  String.raw`\\\((.{1,${MAX_TEX_LENGTH}}?)\\\)|\\\[([^]{1,${MAX_TEX_LENGTH}}?)\\\]|\$\$([^]{1,${MAX_TEX_LENGTH}}?)\$\$`,
  "g",
);

// Private-use characters, as placeholders for formulas while the other text is converted.
const PLACE = /\uE000(\d+)\uE001/g;
const TAG_OR_PLACE = /<[a-z/!](?:"[^"]*"|'[^']*'|[^'">])*>|\uE000\d+\uE001/gi;

/** Converts plain text with TeX to HTML. Everything but the math is escaped. */
export const mathToHtml = (text: string | null | undefined) =>
  aroundMath(
    text ?? "",
    (rest) => keepUnits(escapeHtml(rest)),
    (tex) => tex,
  );

/**
 * Typesets the math in a text and passes only the rest to `convert`, so that characters in formulas, such as "<" or
 * asterisks, are never taken for markup.
 */
export function aroundMath(text: string, convert: (rest: string) => string, toTex = unescapeHtml) {
  if (!OPENER.test(text)) return convert(text);
  const pieces: { written: string; html: string }[] = [];
  const rest = text.replace(PIECE, (written, inline?: string, ...display: (string | undefined)[]) => {
    const html = typeset(toTex(inline ?? display[0] ?? display[1] ?? ""), inline === undefined);
    return html === undefined ? written : `\uE000${pieces.push({ written, html }) - 1}\uE001`;
  });
  const asWritten = (place: string, piece: number) =>
    pieces[piece] ? escapeHtml(unescapeHtml(pieces[piece].written)) : place;
  return convert(rest).replace(TAG_OR_PLACE, (found) =>
    // In a tag, the formula is part of an attribute, such as an image description, and isn't typeset.
    found.startsWith("<")
      ? found.replace(PLACE, (place, piece) => asWritten(place, Number(piece)))
      : (pieces[Number(found.slice(1, -1))]?.html ?? found),
  );
}

/** Replaces each formula, including its delimiters. */
export const replaceFormulas = (text: string, instead: (written: string) => string) =>
  text.replace(PIECE, (written) => instead(written));

/** Applies `change` with the "|" of formulas hidden, as in |x|, which aren't cell borders. */
export const aroundFormulaBars = (text: string, change: (text: string) => string) =>
  change(replaceFormulas(text, (formula) => formula.replaceAll("|", BAR_OF_FORMULA))).replaceAll(
    BAR_OF_FORMULA,
    "|",
  );

/** A private-use character. */
const BAR_OF_FORMULA = "\uE002";

/** Escapes plain text for HTML, except its formulas. */
export function escapeAroundMath(text: string) {
  let html = "";
  let end = 0;
  for (const { 0: formula, index } of text.matchAll(PIECE)) {
    html += escapeHtml(text.slice(end, index)) + formula;
    end = index + formula.length;
  }
  return html + escapeHtml(text.slice(end));
}

/** Replaces formulas by words. */
export const sayFormulas = (text: string, say: (tex: string) => string) =>
  text.replace(PIECE, (_, inline?: string, ...display: (string | undefined)[]) =>
    say(unescapeHtml(inline ?? display[0] ?? display[1] ?? "")),
  );

/** Typesets a formula as HTML with MathML for screen readers. Invalid TeX is shown as text. */
export function typesetTex(tex: string, isDisplay: boolean) {
  const html = render(tex, isDisplay, "htmlAndMathml");
  // Without a label, a fraction in a button's name would be read as two numbers.
  const named = () => `<math aria-label="${escapeHtml(spoken(tex))}"`;
  return html?.replace("<math", named) ?? `<span class="katex-error">${escapeHtml(tex)}</span>`;
}

/** User-defined commands: a few hundred characters of them could block the page for minutes. */
const DEFINITION = /\\([egx]?def|(future)?let|(new|renew|provide)command)(?![a-z])/i;

/** Returns undefined if the typesetter fails completely; errors in the TeX are returned as marked text. */
function render(source: string, displayMode: boolean, output: "html" | "htmlAndMathml") {
  if (source.length > MAX_TEX_LENGTH || DEFINITION.test(source)) return undefined;
  try {
    return katex.renderToString(source, {
      displayMode,
      output,
      // Some texts come from other people or from a model: no links, images or attributes.
      trust: false,
      strict: false,
      throwOnError: false,
      errorColor: "var(--destructive)",
      // In ems; limits formulas to the size of a page.
      maxSize: 40,
    });
  } catch {
    return undefined;
  }
}

/** Typesets a formula within a text. Screen readers read it as lists show it. */
function typeset(tex: string, isDisplay: boolean) {
  const trimmed = tex.trim();
  const html = render(/^[\^_]/.test(trimmed) ? `{}${trimmed}` : tex, isDisplay, "html");
  return html?.replace(
    'aria-hidden="true"',
    () => `role="math" aria-label="${escapeHtml(plainFormula(trimmed))}"`,
  );
}
