import DOMPurify from "dompurify";

const TAG =
  /<!--[\s\S]*?-->|<\/?([a-z][a-z0-9]*)(?:\s+[\w:-]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'>]+))*\s*\/?>/gi;

/**
 * HTML that may be shown: tables, pictures and emphasis stay; scripts, event attributes and script
 * addresses go. A "<" that begins no tag is text, so "if a<b then …" keeps its rest.
 */
export function cleanHtml(html: string) {
  if (!html.includes("<")) return html;
  return DOMPurify.sanitize(escapeLooseSigns(html), {
    USE_PROFILES: { html: true, svg: true },
    FORBID_TAGS: ["style"],
  });
}

/** Leaves only those "<" as they are that begin a tag. */
export function escapeLooseSigns(html: string) {
  let end = 0;
  let escaped = "";
  for (const tag of html.matchAll(TAG)) {
    if (tag[1] && !isElement(tag[1])) continue;
    escaped += html.slice(end, tag.index).replaceAll("<", "&lt;") + tag[0];
    end = tag.index + tag[0].length;
  }
  return escaped + html.slice(end).replaceAll("<", "&lt;");
}

/** What a typeset formula draws its root signs, arrows and lines with. */
const DRAWING = ["svg", "path", "line"];

/** "#include <stdio>" and "vector<int>" are text. */
const isElement = (name: string) =>
  DRAWING.includes(name) || !(document.createElement(name) instanceof HTMLUnknownElement);
