import { cleanHtml } from "~/lib/rich-text/clean-html.ts";
import { mathInHtml } from "~/lib/rich-text/math.ts";

/**
 * The one way for written markup into a page: texts of questions, explanations and notes, without whatever could
 * run and with their formulas typeset. For pages whose row says `hasFormulas`.
 */
export function richText<Tag extends "div" | "span" | "p">(tag: Tag, html: string, className = "") {
  const element = document.createElement(tag);
  element.className = className;
  element.innerHTML = mathInHtml(cleanHtml(html));
  return element;
}
