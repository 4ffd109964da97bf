import { sessionHeaders } from "../session/session.ts";
import { API_URL, ENDPOINTS, isUnauthenticatedEndpoint } from "./config.ts";
import { nativeFetch } from "./native-fetch.ts";
import { refreshAccessToken } from "./renewal.ts";
import { endingIn } from "./session-end.ts";

/**
 * Replaces the page's `fetch`: adds the session to requests to our API, and passes all others through. Callers get
 * refusals as they are, and decide whether to end the session.
 */
export async function authFetch(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const path = pathInApi(input instanceof Request ? input.url : String(input));
  if (path === null || path.endsWith(ENDPOINTS.REFRESH)) return nativeFetch(input, init);

  const send = () => nativeFetch(input, withSession(input, init));
  const response = await send();
  // A `Request` object's body can only be sent once.
  const canRepeat = !isUnauthenticatedEndpoint(path) && !(input instanceof Request);
  if (response.status !== 401 || !canRepeat || (await hasEnded(response))) return response;
  return (await refreshAccessToken()) === "ok" ? send() : response;
}

async function hasEnded(response: Response) {
  // The caller reads the original.
  const copy = response.clone();
  return endingIn(await copy.json().catch(() => null)) !== undefined;
}

/** Returns the path below our API; null for other addresses, even if their host name starts like ours. */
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
