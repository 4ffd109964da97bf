import { cleanHtml } from "~/lib/rich-text/clean-html.ts";
import { mdToHtml } from "~/lib/rich-text/markdown.ts";
import { mathToHtml } from "~/lib/rich-text/math.ts";
import { richHtml } from "~/lib/rich-text/rich-html.ts";
import { renderMarkdown } from "~/lib/tutor/reply-html.ts";

/**
 * Shows the HTML of questions, explanations and notes, with scripts removed and formulas typeset. The page's row in
 * `pages.ts` needs `hasFormulas`.
 */
export const richText = <Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") =>
  withHtml(tag, richHtml(html), className);

/** Shows a note: Markdown that may contain HTML. */
export const noteText = (markdown: string) => withHtml("div", mdToHtml(markdown, cleanHtml));

/** Shows plain text with formulas. Markup in it isn't interpreted. */
export const textWithFormulas = (text: string, className = "") =>
  withHtml("span", mathToHtml(text), className);

/** Shows the AI tutor's Markdown. HTML in it is shown as text. */
export const replyText = (markdown: string) => withHtml("div", renderMarkdown(markdown));

function withHtml<Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") {
  const element = document.createElement(tag);
  element.className = `rich-text ${className}`.trim();
  element.innerHTML = html;
  return element;
}
