import { cleanHtml } from "~/lib/rich-text/clean-html.ts";
import { mdToHtml } from "~/lib/rich-text/markdown.ts";
import { mathToHtml } from "~/lib/rich-text/math.ts";
import { richHtml } from "~/lib/rich-text/rich-html.ts";
import { schoolTextToHtml } from "~/lib/school/school-text.ts";
import { renderMarkdown } from "~/lib/tutor/reply-html.ts";

/**
 * The one way for written markup into a page: texts of questions, explanations and notes, without whatever could
 * run and with their formulas typeset. For pages whose row says `hasFormulas`.
 */
export const richText = <Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") =>
  withHtml(tag, richHtml(html), className);

/** A note: markdown with tables and other markup among it. */
export const noteText = (markdown: string) => withHtml("div", mdToHtml(markdown, cleanHtml));

/** A text that shows as it is written, but for its formulas. */
export const textWithFormulas = (text: string, className = "") =>
  withHtml("span", mathToHtml(text), className);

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
