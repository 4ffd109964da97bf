import { withoutTags } from "../rich-text/clean-html.ts";
import { unescapeHtml } from "../rich-text/escape-html.ts";

/*
 * Students' texts are rendered by `Rich`, which never creates HTML from them. So this isn't for security: it only removes
 * characters that would disturb reading.
 */

/** Replaces asterisks that are times signs, as in "2*3 m", by "∗". `Rich` would parse them as emphasis. */
export const withStars = (text: string) =>
  text.replace(/(?<=[\p{L}\p{N})])\*(?=[\p{L}\p{N}(])|(?<!\S)\*(?!\S)/gu, "∗");

/** Replaces `\[…\]` by `\(…\)`, the only formulas that `Rich` typesets. In TeX, `\\[` is a line break. */
export const withInlineFormulas = (text: string) =>
  text.replace(/(?<!\\)\\\[((?:[^\\]|\\[^[\]()])+)\\\]/g, "\\($1\\)");

/** Removes all markup, for a short preview. */
export const plainText = (text: string) =>
  withStars(
    withoutLinks(
      withoutImages(unescapeHtml(withoutTags(withInlineFormulas(text).replace(/<br\s*\/?>/gi, " ")))),
    ),
  )
    .replace(/\*\*|__|`/g, "")
    .replace(/^#{1,6}\s/gm, "")
    .replace(/^>\s?/gm, "")
    .replace(/[ \t]+/g, " ")
    .replace(/\n{3,}/g, "\n\n")
    .trim();

/** For the whole text: keeps emphasis, and links to web pages as plain text. */
export const safeMarkdown = (text: string) =>
  withStars(
    withoutTags(
      withoutLinks(withoutImages(withInlineFormulas(text)), (target) => /^https?:\/\//i.test(target)),
    ),
  );

/** A link's target in brackets, which may contain others: "(javascript:alert(1))". */
const TARGET = String.raw`\(((?:[^()]|\([^()]*\))*)\)`;
const IMAGE = new RegExp(String.raw`!\[([^[\]]*)\]${TARGET}`, "g");
const LINK = new RegExp(String.raw`\[([^[\]]+)\]${TARGET}`, "g");

const withoutImages = (text: string) => text.replace(IMAGE, "$1");

const withoutLinks = (text: string, mayStay = (_target: string) => false) =>
  text.replace(LINK, (link, words, target) => (mayStay(target) ? link : words));
