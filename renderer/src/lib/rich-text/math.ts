import katex from "katex";
import { spoken } from "../learn/inline-markup.ts";
import { escapeHtml, unescapeHtml } from "./escape-html.ts";
import { keepUnits } from "./units.ts";

const OPENER = /\\\(|\\\[|\$\$/;
/** Several times the longest formula of the content. A text full of openers isn't read to its end for each. */
const LONGEST_TEX = 2000;
/** `\(…\)` on one line; `\[…\]` and `$$…$$` over any number. A single dollar sign is money. */
const PIECE = new RegExp(
  String.raw`\\\((.{1,${LONGEST_TEX}}?)\\\)|\\\[([^]{1,${LONGEST_TEX}}?)\\\]|\$\$([^]{1,${LONGEST_TEX}}?)\$\$`,
  "g",
);

// Signs for private use hold the place of a typeset piece while the text around it is worked on.
const PLACE = /\uE000(\d+)\uE001/g;
const TAG_OR_PLACE = /<[a-z/!](?:"[^"]*"|'[^']*'|[^'">])*>|\uE000\d+\uE001/gi;

/** Plain text that may hold TeX, as HTML: everything but the math shows as it is written. */
export const mathToHtml = (text: string | null | undefined) =>
  aroundMath(
    text ?? "",
    (rest) => keepUnits(escapeHtml(rest)),
    (tex) => tex,
  );

/**
 * Typesets the math of a text and hands only the rest to `convert`, which makes HTML of it. So nothing
 * that means something in the text (a "<", an asterisk, a line's end) is ever looked for inside a formula.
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
    // Inside a tag it is the text of an attribute, such as a picture's description.
    found.startsWith("<")
      ? found.replace(PLACE, (place, piece) => asWritten(place, Number(piece)))
      : (pieces[Number(found.slice(1, -1))]?.html ?? found),
  );
}

/** The text with something else in the place of each formula, delimiters included. */
export const replaceFormulas = (text: string, instead: (written: string) => string) =>
  text.replace(PIECE, (written) => instead(written));

/** For changes to text with bars between its cells: in a formula, |x| is a value. */
export const aroundFormulaBars = (text: string, change: (text: string) => string) =>
  change(replaceFormulas(text, (formula) => formula.replaceAll("|", BAR_OF_FORMULA))).replaceAll(
    BAR_OF_FORMULA,
    "|",
  );

/** A sign for private use. */
const BAR_OF_FORMULA = "\uE002";

/** Plain text as HTML whose formulas are still to be typeset. */
export function escapeAroundMath(text: string) {
  let html = "";
  let end = 0;
  for (const { 0: formula, index } of text.matchAll(PIECE)) {
    html += escapeHtml(text.slice(end, index)) + formula;
    end = index + formula.length;
  }
  return html + escapeHtml(text.slice(end));
}

/** The text with its formulas in words. */
export const sayFormulas = (text: string, say: (tex: string) => string) =>
  text.replace(PIECE, (_, inline?: string, ...display: (string | undefined)[]) =>
    say(unescapeHtml(inline ?? display[0] ?? display[1] ?? "")),
  );

/** One formula as HTML, with MathML for screen readers. What can't be typeset shows as it is written. */
export function typesetTex(tex: string, isDisplay: boolean) {
  const html = render(tex, isDisplay, "htmlAndMathml");
  // In the name of a button, a fraction would otherwise be its two numbers in a row.
  const named = () => `<math aria-label="${escapeHtml(spoken(tex))}"`;
  return html?.replace("<math", named) ?? `<span class="katex-error">${escapeHtml(tex)}</span>`;
}

/** Commands of a formula's own multiply: a few hundred characters could keep the page busy for minutes. */
const DEFINITION = /\\([egx]?def|(future)?let|(new|renew|provide)command)(?![a-z])/i;

/** Nothing when the typesetter gives up; TeX with mistakes in it comes back as a marked text. */
function render(source: string, displayMode: boolean, output: "html" | "htmlAndMathml") {
  if (source.length > LONGEST_TEX || DEFINITION.test(source)) return undefined;
  try {
    return katex.renderToString(source, {
      displayMode,
      output,
      // Some texts are written by other people or by a model: no links, pictures or attributes.
      trust: false,
      strict: false,
      throwOnError: false,
      errorColor: "var(--destructive)",
      // In ems: no formula is larger than a page.
      maxSize: 40,
    });
  } catch {
    return undefined;
  }
}

/** A piece of a text; the typesetter hides its own markup from screen readers, but its source can be read out. */
function typeset(tex: string, isDisplay: boolean) {
  const trimmed = tex.trim();
  const html = render(/^[\^_]/.test(trimmed) ? `{}${trimmed}` : tex, isDisplay, "html");
  return html?.replace('aria-hidden="true"', () => `role="math" aria-label="${escapeHtml(trimmed)}"`);
}
