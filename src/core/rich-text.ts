import { richHtml } from "~/lib/rich-text/rich-html.ts";
import { schoolTextToHtml } from "~/lib/school/school-text.ts";
import { renderMarkdown } from "~/lib/tutor/reply-html.ts";

/**
 * The one way for written markup into a page: texts of questions, explanations and notes, without whatever could
 * run and with their formulas typeset. For pages whose row says `hasFormulas`.
 */
export const richText = <Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") =>
  withHtml(tag, richHtml(html), className);

/** What the tutor writes, in markdown. Markup in it shows as it is written. */
export const replyText = (markdown: string) => withHtml("div", renderMarkdown(markdown));

/** What a teacher writes, likewise. */
export const schoolText = (text: string) => withHtml("div", schoolTextToHtml(text));

function withHtml<Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") {
  const element = document.createElement(tag);
  element.className = `rich-text ${className}`.trim();
  element.innerHTML = html;
  return element;
}
