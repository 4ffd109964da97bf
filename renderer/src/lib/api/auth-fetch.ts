import { sessionHeaders } from "../session/session.ts";
import { API_URL, ENDPOINTS, isUnauthenticatedEndpoint } from "./config.ts";
import { nativeFetch } from "./native-fetch.ts";
import { refreshAccessToken } from "./renewal.ts";

/** Stands in the place of the page's `fetch`: calls to our own API carry the session, all others pass as they are. */
export async function authFetch(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const path = pathInApi(input instanceof Request ? input.url : String(input));
  if (path === null || path.endsWith(ENDPOINTS.REFRESH)) return nativeFetch(input, init);

  const send = () => nativeFetch(input, withSession(input, init));
  const response = await send();
  // The body of a prepared request is spent once it has been sent.
  const canRepeat = !isUnauthenticatedEndpoint(path) && !(input instanceof Request);
  if (response.status === 401 && canRepeat && (await refreshAccessToken()) === "ok") return send();
  return response;
}

/** Null for every other address, a host whose name merely begins like ours included. */
function pathInApi(url: string) {
  const path = url.slice(API_URL.length);
  return url.startsWith(API_URL) && /^([/?]|$)/.test(path) ? path : null;
}

function withSession(input: RequestInfo | URL, init?: RequestInit): RequestInit {
  const headers = new Headers(init?.headers ?? (input instanceof Request ? input.headers : undefined));
  for (const [name, value] of Object.entries(sessionHeaders())) {
    if (!headers.has(name)) headers.set(name, value);
  }
  return { ...init, headers };
}
