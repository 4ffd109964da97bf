import { FILE_ORIGIN, PAGE_ORIGIN } from "#common/settings.ts";

/**
 * The browser knows no private scheme, so the pages really live on a secure host of their own, whose
 * every request is answered here. Its name stays on this computer should one ever slip through.
 */
export const PAGE_HOST = "https://vazuzevu.localhost";

/** The legacy pages are files, but modules and stored data need an origin that files don't have. */
const FILE_HOST = "https://legacy.vazuzevu.localhost";

export const OWN_HOSTS = [PAGE_HOST, FILE_HOST];

/** `app://renderer/tests/` as the browser knows it. */
export const toBrowserUrl = (url: string) =>
  exchange(exchange(url, PAGE_ORIGIN, PAGE_HOST), FILE_ORIGIN, FILE_HOST);

/** What the browser calls `https://vazuzevu.localhost/tests/`, as the application knows it. */
export const toOwnUrl = (url: string) =>
  exchange(exchange(url, PAGE_HOST, PAGE_ORIGIN), FILE_HOST, FILE_ORIGIN);

function exchange(url: string, from: string, to: string) {
  return url === from || url.startsWith(`${from}/`) ? to + url.slice(from.length) : url;
}
