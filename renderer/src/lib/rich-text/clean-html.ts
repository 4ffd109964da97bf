import DOMPurify from "dompurify";

const TAG =
  /<!--[\s\S]*?-->|<\/?([a-z][a-z0-9]*(?::[a-z][a-z0-9]*)?)((?:\s+[\w:-]+(?:\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'>]+))?)*)\s*\/?>/gi;
const VALUES = /[\w:-]+\s*=\s*("[^"]*"|'[^']*'|[^\s"'>]+)/g;

/* What questions, explanations and notes are made of. Nothing here takes input or leaves its place in the text. */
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

/** The tables that are made from an explanation's own notation. */
const OWN_CLASS = "table";

DOMPurify.addHook("uponSanitizeAttribute", (_element, attribute) => {
  if (attribute.attrName === "class") attribute.keepAttr = attribute.attrValue === OWN_CLASS;
  if (attribute.attrName !== "style") return;
  attribute.attrValue = harmless(attribute.attrValue);
  attribute.keepAttr = attribute.attrValue !== "";
});

/**
 * HTML that may be shown: tables, pictures and emphasis stay; scripts, forms and whatever could lie over the rest
 * of the window go. A "<" that begins no tag is text, so "if a<b then …" keeps its rest.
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

/** Leaves only those "<" as they are that begin a tag. */
export function escapeLooseSigns(html: string) {
  const escapeSigns = (text: string) => text.replaceAll("<", "&lt;");
  return aroundTags(html, escapeSigns, (tag) => tag);
}

/** The text without its tags; "if a<b and c>d" keeps all of its words. */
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

/** "#include <stdio>" and "vector<int>" are text. Names with a colon come from word processors. */
const isElement = (name: string) =>
  name.includes(":") ||
  DRAWING.includes(name) ||
  MATH.includes(name) ||
  !(document.createElement(name) instanceof HTMLUnknownElement);

/** These may stand without a value in any tag. */
const BARE = wordsIn("alt border class compact hidden id nowrap noshade reversed style");
const NEVER_CLOSED = ["br", "col", "hr", "img", "wbr"];

/**
 * "If a<b then c>d" and "<time taken>" are text: other words without a value make a tag only of an element that is
 * closed again. Single letters stand for numbers too often for that.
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
