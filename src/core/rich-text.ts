import { richHtml } from "~/lib/rich-text/rich-html.ts";

/**
 * The one way for written markup into a page: texts of questions, explanations and notes, without whatever could
 * run and with their formulas typeset. For pages whose row says `hasFormulas`.
 */
export function richText<Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") {
  const element = document.createElement(tag);
  element.className = `rich-text ${className}`.trim();
  element.innerHTML = richHtml(html);
  return element;
}
