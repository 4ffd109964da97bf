import DOMPurify from "dompurify";

const TAG =
  /<!--[\s\S]*?-->|<\/?([a-z][a-z0-9]*(?::[a-z][a-z0-9]*)?)((?:\s+[\w:-]+(?:\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'>]+))?)*)\s*\/?>/gi;
const VALUES = /[\w:-]+\s*=\s*("[^"]*"|'[^']*'|[^\s"'>]+)/g;

/* Allowed elements of questions, explanations and notes. None of them takes input or is positioned. */
const TEXT = wordsIn(`
  a abbr article b bdi bdo big blockquote br caption center cite code col colgroup dd del dfn div dl dt em figcaption
  figure font h1 h2 h3 h4 h5 h6 hr i img ins kbd li mark ol p pre q rp rt ruby s samp section small span strike strong
  sub sup table tbody td tfoot th thead tr tt u ul var wbr`);
const DRAWING = wordsIn("svg g path line rect circle ellipse polygon polyline text tspan");
const MATH = wordsIn(`
  math mfrac mi mn mo mover mpadded mphantom mroot mrow ms mspace msqrt mstyle msub msubsup msup mtable mtd mtext mtr
  munder munderover`);
const STYLE = new RegExp(
  `^(${[
    "(background-)?color",
    "border(?!-image).*",
    "font-(size|style|weight)",
    "list-style-type",
    "padding.*",
    "text-(align|decoration|indent|transform).*",
    "vertical-align",
    "white-space.*",
    "(max-)?width",
  ].join("|")})$`,
);

/** Class of the tables that `explanationTablesToHtml` creates. */
const OWN_CLASS = "table";

DOMPurify.addHook("uponSanitizeAttribute", (_element, attribute) => {
  if (attribute.attrName === "class") attribute.keepAttr = attribute.attrValue === OWN_CLASS;
  if (attribute.attrName !== "style") return;
  attribute.attrValue = harmless(attribute.attrValue);
  attribute.keepAttr = attribute.attrValue !== "";
});

/**
 * Sanitizes HTML: keeps tables, pictures and emphasis, and removes scripts, forms and anything that could cover the
 * page. A "<" that doesn't start a tag stays as text, as in "if a<b then …".
 */
export function cleanHtml(html: string) {
  if (!html.includes("<")) return html;
  return DOMPurify.sanitize(escapeLooseSigns(html), { ALLOWED_TAGS: [...TEXT, ...DRAWING, ...MATH] });
}

function harmless(written: string) {
  const { style } = document.createElement("span");
  style.cssText = written;
  for (const name of [...style]) if (!STYLE.test(name)) style.removeProperty(name);
  return style.cssText;
}

/** Escapes every "<" that doesn't start a tag. */
export function escapeLooseSigns(html: string) {
  const escapeSigns = (text: string) => text.replaceAll("<", "&lt;");
  return aroundTags(html, escapeSigns, (tag) => tag);
}

/** Removes tags but keeps text such as "if a<b and c>d". */
export const withoutTags = (text: string) =>
  aroundTags(
    text,
    (words) => words,
    () => "",
  );

function aroundTags(html: string, toWords: (text: string) => string, toTag: (tag: string) => string) {
  let end = 0;
  let changed = "";
  for (const tag of html.matchAll(TAG)) {
    const [, name, attributes = ""] = tag;
    if (name && !(isElement(name.toLowerCase()) && isMarkup(name, attributes, html))) continue;
    changed += toWords(html.slice(end, tag.index)) + toTag(tag[0]);
    end = tag.index + tag[0].length;
  }
  return changed + toWords(html.slice(end));
}

/**
 * True for known elements: "#include <stdio>" and "vector<int>" are text. Names with a colon come from word
 * processors.
 */
const isElement = (name: string) =>
  name.includes(":") ||
  DRAWING.includes(name) ||
  MATH.includes(name) ||
  !(document.createElement(name) instanceof HTMLUnknownElement);

/** Attributes that are allowed without a value in any tag. */
const BARE = wordsIn("alt border class compact hidden id nowrap noshade reversed style");
const NEVER_CLOSED = ["br", "col", "hr", "img", "wbr"];

/**
 * Distinguishes tags from text such as "if a<b then c>d" and "<time taken>": other words without a value only count
 * as attributes if the element is closed again. Single letters never do, as they mostly stand for numbers.
 */
function isMarkup(name: string, attributes: string, html: string) {
  const bare = wordsIn(attributes.replace(VALUES, " ").toLowerCase()).filter(Boolean);
  if (bare.every((word) => BARE.includes(word))) return true;
  const isClosed = () => html.toLowerCase().includes(`</${name.toLowerCase()}>`);
  return NEVER_CLOSED.includes(name.toLowerCase()) || (name.length > 1 && isClosed());
}

function wordsIn(text: string) {
  return text.trim().split(/\s+/);
}
