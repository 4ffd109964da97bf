import { type PageName, pages } from "./pages.ts";

/** The relative path from this page's folder to `src`, which the build writes into the document. */
export const basePath = () => document.documentElement.dataset.base ?? "";

/** Returns the relative URL of a page: `addressOf("flashcards", { subject: "Biology" })`. */
export function addressOf(page: PageName, query: Record<string, string | undefined> = {}, base = basePath()) {
  const given = Object.entries(query).filter((entry): entry is [string, string] => entry[1] !== undefined);
  const search = given.length > 0 ? `?${new URLSearchParams(given)}` : "";
  return `${base}${pages[page].path}.html${search}`;
}

/** `assetAddress("images/logo.png")` */
export const assetAddress = (path: string, base = basePath()) => `${base}assets/${path}`;
