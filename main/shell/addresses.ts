import { PAGE_ORIGIN } from "../../common/settings.ts";

/**
 * The browser knows no private scheme, so the pages really live on a secure host of their own, whose
 * every request is answered here. Its name stays on this computer should one ever slip through.
 */
export const PAGE_HOST = "https://vazuzevu.localhost";

/** `app://renderer/tests/` as the browser knows it. */
export const toBrowserUrl = (url: string) => exchange(url, PAGE_ORIGIN, PAGE_HOST);

/** What the browser calls `https://vazuzevu.localhost/tests/`, as the application knows it. */
export const toOwnUrl = (url: string) => exchange(url, PAGE_HOST, PAGE_ORIGIN);

function exchange(url: string, from: string, to: string) {
  return url === from || url.startsWith(`${from}/`) ? to + url.slice(from.length) : url;
}
