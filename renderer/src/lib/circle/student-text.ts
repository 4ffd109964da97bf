import { withoutTags } from "../rich-text/clean-html.ts";
import { unescapeHtml } from "../rich-text/escape-html.ts";

/*
 * What students write is shown through `Rich`, which makes text of it and never markup: nothing in it can be
 * pressed, loaded or run. Here only those signs go that would be in the way of reading.
 */

/**
 * A star between numbers or letters, or alone, is a sign of its own: "2*3 m". `Rich` would take it for the
 * beginning of an emphasis and leave "23 m".
 */
export const withStars = (text: string) =>
  text.replace(/(?<=[\p{L}\p{N})])\*(?=[\p{L}\p{N}(])|(?<!\S)\*(?!\S)/gu, "∗");

/** The bare words, for a short preview. */
export const plainText = (text: string) =>
  withStars(withoutLinks(withoutImages(unescapeHtml(withoutTags(text.replace(/<br\s*\/?>/gi, " "))))))
    .replace(/\*\*|__|`/g, "")
    .replace(/^#{1,6}\s/gm, "")
    .replace(/^>\s?/gm, "")
    .replace(/[ \t]+/g, " ")
    .replace(/\n{3,}/g, "\n\n")
    .trim();

/** For reading in full: emphasis stays, and so do links to web pages, as they were written. */
export const safeMarkdown = (text: string) =>
  withStars(withoutTags(withoutLinks(withoutImages(text), (target) => /^https?:\/\//i.test(target))));

/** In brackets of its own a target may hold others: "(javascript:alert(1))". */
const TARGET = String.raw`\(((?:[^()]|\([^()]*\))*)\)`;
const IMAGE = new RegExp(String.raw`!\[([^[\]]*)\]${TARGET}`, "g");
const LINK = new RegExp(String.raw`\[([^[\]]+)\]${TARGET}`, "g");

const withoutImages = (text: string) => text.replace(IMAGE, "$1");

const withoutLinks = (text: string, mayStay = (_target: string) => false) =>
  text.replace(LINK, (link, words, target) => (mayStay(target) ? link : words));
