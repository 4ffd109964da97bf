import { FILE_ORIGIN, PAGE_ORIGIN } from "#common/settings.ts";

/**
 * Browsers don't support custom schemes, so the pages use a secure host name, and the main process intercepts every
 * request to it. `localhost` names never leave the computer, even if a request were not intercepted.
 */
export const PAGE_HOST = "https://vazuzevu.localhost";

/** The legacy pages have file addresses, but modules and local storage need a real origin. */
const FILE_HOST = "https://legacy.vazuzevu.localhost";

export const OWN_HOSTS = [PAGE_HOST, FILE_HOST];

/** Converts `app://renderer/tests/` to the address that the browser uses. */
export const toBrowserUrl = (url: string) =>
  exchange(exchange(url, PAGE_ORIGIN, PAGE_HOST), FILE_ORIGIN, FILE_HOST);

/** Converts `https://vazuzevu.localhost/tests/` to the application's own address. */
export const toOwnUrl = (url: string) =>
  exchange(exchange(url, PAGE_HOST, PAGE_ORIGIN), FILE_HOST, FILE_ORIGIN);

function exchange(url: string, from: string, to: string) {
  return url === from || url.startsWith(`${from}/`) ? to + url.slice(from.length) : url;
}
