/* All addresses of the application, for both processes, the build and the tests. */

import { parseUrl } from "./parse-url.ts";

export const APP_ID = "com.vazuzevu.desktop";
export const APP_NAME = "Vazuzevu";
export const URL_SCHEME = "vazuzevu";
/** The oldest version of Chromium that shows the pages. */
export const MIN_CHROMIUM = 114;

/** The pages' origin. Only the desktop shell knows the real host name behind it. */
export const PAGE_ORIGIN = "app://renderer";
/** The origin of the legacy pages. */
export const FILE_ORIGIN = "file://";

export const PRODUCT_DOMAIN = "vazuzevu.com";
export const WEBSITE = `https://www.${PRODUCT_DOMAIN}`;
export const DOWNLOAD_PAGE = `${WEBSITE}/download`;
export const UPDATE_FEED = `https://updates.${PRODUCT_DOMAIN}/desktop`;
export const COMMUNITY_ORIGIN = `https://circle.${PRODUCT_DOMAIN}`;
export const PARENTS_APP_URL = `https://parents.${PRODUCT_DOMAIN}`;
export const SCHOOLS_APP_URL = `https://schools.${PRODUCT_DOMAIN}`;
export const API_ORIGIN = `https://api.${PRODUCT_DOMAIN}`;
/** Path for error reports. Here, because the main process needs it before it loads the table of endpoints. */
export const ERROR_REPORTS_PATH = "/errors";
/** Path that every legacy page calls. Here, so that their frame needn't load the table of endpoints. */
export const UNREAD_REPLIES_PATH = "/support/notifications/unread-count";
export const SUPPORT_EMAIL = `support@${PRODUCT_DOMAIN}`;

/** Path of the hosted authentication service below the API, unless the build sets another address. */
export const AUTH_SERVICE_PATH = "/auth-service";
/** A public key, which only identifies our clients. The local API accepts this one. */
export const AUTH_SERVICE_KEY =
  "eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJyb2xlIjoiYW5vbnltb3VzIn0.Q4DApMg0ieTi5nHr5EdhOlr0f38f-LDGZtDktIMt_U8";
export const AUTH_SERVICE_SOURCE = `https://*.auth.${PRODUCT_DOMAIN}`;

/** Opens WhatsApp with a message, passed as `text`. */
export const WHATSAPP_SHARE = "https://wa.me/";

/** Used by the legacy pages only. */
export const QUOTATIONS_ORIGIN = `https://quotes.${PRODUCT_DOMAIN}`;

/** The site with the video lessons. Links have many forms; only the embed origin works in a page. */
export const VIDEO_SITE = {
  shortLinkHost: "youtu.be",
  hosts: ["youtube.com", "m.youtube.com", "youtube-nocookie.com"],
  embedOrigin: "https://www.youtube.com",
};
export const VIDEO_EMBEDS = [VIDEO_SITE.embedOrigin, "https://www.youtube-nocookie.com"];

export const DEVELOPMENT_SERVER = "http://127.0.0.1:5199";
export const LOCAL_API_PORT = 5198;

/** The API's origin in this run. Only a run from the sources may use a server on this computer. */
export function apiOrigin(wanted: string | undefined, isPackaged: boolean) {
  const address = parseUrl(wanted ?? "");
  if (!address) return API_ORIGIN;
  const { origin, protocol, hostname } = address;
  const isLocal = protocol === "http:" && hostname === "127.0.0.1";
  return protocol === "https:" || (isLocal && !isPackaged) ? origin : API_ORIGIN;
}
