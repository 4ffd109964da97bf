import { API_ORIGIN, AUTH_SERVICE_PATH } from "#common/settings.ts";

/** The main process inserts the API's origin into the page; see index.html. */
const apiOrigin = document.querySelector<HTMLMetaElement>("meta[name=api-origin]")?.content || API_ORIGIN;

/** Base URL without a trailing slash. */
export const API_URL: string = import.meta.env.VITE_API_URL || `${apiOrigin}/api`;

/** Base URL of the hosted authentication service, for signing in with Google. */
export const AUTH_SERVICE_URL: string =
  import.meta.env.VITE_AUTH_SERVICE_URL || `${apiOrigin}${AUTH_SERVICE_PATH}`;

/**
 * True if the response is a web page from something between us and the server, such as a Wi-Fi login. With a 5xx status,
 * it comes from the server's own gateway.
 */
export const isWebPage = ({ status, headers }: Response) =>
  status < 500 && headers.get("content-type")?.includes("html") === true;

export const REQUEST_TIMEOUT_MS = 30_000;
export const LARGE_REQUEST_TIMEOUT_MS = 600_000;
