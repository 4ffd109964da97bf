import { API_ORIGIN, AUTH_SERVICE_PATH } from "#common/settings.ts";

/** The main process names the API of this run in the page that it serves; see index.html. */
const apiOrigin = document.querySelector<HTMLMetaElement>("meta[name=api-origin]")?.content || API_ORIGIN;

/** Every request goes to this text followed directly by a path that begins with "/". */
export const API_URL: string = import.meta.env.VITE_API_URL || `${apiOrigin}/api`;

/** Where Google sign-in is carried out. */
export const AUTH_SERVICE_URL: string =
  import.meta.env.VITE_AUTH_SERVICE_URL || `${apiOrigin}${AUTH_SERVICE_PATH}`;

/**
 * A web page comes from whoever stands between us and the server, such as a school that wants a sign-in first.
 * Only a server in trouble has its own gateway answer with one.
 */
export const isWebPage = ({ status, headers }: Response) =>
  status < 500 && headers.get("content-type")?.includes("html") === true;

export const REQUEST_TIMEOUT_MS = 30_000;
export const LARGE_REQUEST_TIMEOUT_MS = 600_000;
