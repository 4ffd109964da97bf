import { cleanHtml } from "~/lib/rich-text/clean-html.ts";
import { mdToHtml } from "~/lib/rich-text/markdown.ts";
import { mathToHtml } from "~/lib/rich-text/math.ts";
import { richHtml } from "~/lib/rich-text/rich-html.ts";
import { withoutDollars } from "~/lib/tutor/dollar-formulas.ts";
import { renderMarkdown } from "~/lib/tutor/reply-html.ts";

/**
 * Shows the HTML of questions, explanations and notes, with scripts removed and formulas typeset. The page's row in
 * `pages.ts` needs `hasFormulas`.
 */
export const richText = <Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") =>
  withHtml(tag, richHtml(html), className);

/** Shows a note: Markdown that may contain HTML. Its formulas may also stand between single dollar signs. */
export const noteText = (markdown: string) =>
  withHtml("div", mdToHtml(outsideTags(markdown, withoutDollars), cleanHtml));

/** Shows plain text with formulas. Markup in it isn't interpreted. */
export const textWithFormulas = (text: string, className = "") =>
  withHtml("span", mathToHtml(text), className);

/** Shows the AI tutor's Markdown. HTML in it is shown as text. */
export const replyText = (markdown: string) => withHtml("div", renderMarkdown(markdown));

/** Only tags with quoted values: in "$a <b$ and $c> d$" there is no tag. */
const TAG_WITH_VALUES = /(<[a-z]\w*(?:\s+[\w:-]+\s*=\s*(?:"[^"]*"|'[^']*'))+\s*\/?>)/i;

/** Leaves the values of attributes unchanged, such as links and image descriptions. */
const outsideTags = (html: string, change: (text: string) => string) =>
  html
    .split(TAG_WITH_VALUES)
    .map((part, place) => (place % 2 === 0 ? change(part) : part))
    .join("");

function withHtml<Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") {
  const element = document.createElement(tag);
  element.className = `rich-text ${className}`.trim();
  element.innerHTML = html;
  return element;
}
