/* A fake `fetch` for tests of pages. Without a handler, requests fail as if there were no connection. */

export interface Call {
  method: string;
  url: string;
  /** The path below the API's address. */
  path: string;
  headers: Headers;
  body: unknown;
}

type Answer = readonly [status: number, body?: unknown, type?: string] | Response;
type Server = (call: Call) => Answer | Promise<Answer>;

/** The login page that a school's Wi-Fi returns for any request. */
export const WIFI_PAGE: Answer = [
  200,
  "<!doctype html><title>Welcome to the school's Wi-Fi</title>",
  "text/html",
];

/** The text that some networks return for any request, with the status of a success. */
export const NETWORK_TEXT: Answer = [200, "Your data bundle has finished", "text/plain"];

let server: Server | null = null;

/** Sets the handler, and returns a list to which all later requests are added. */
export function answerRequests(answer: Server) {
  const calls: Call[] = [];
  server = (call) => {
    calls.push(call);
    return answer(call);
  };
  return calls;
}

export function disconnect() {
  server = null;
}

export async function testFetch(input: RequestInfo | URL, init?: RequestInit) {
  const url = input instanceof Request ? input.url : String(input);
  init?.signal?.throwIfAborted();
  if (!server) throw new TypeError("Failed to fetch");
  const answering = server({
    method: init?.method ?? "GET",
    url,
    path: url.replace(/^https?:\/\/[^/]+(\/api)?/, ""),
    headers: new Headers(init?.headers),
    body: typeof init?.body === "string" ? JSON.parse(init.body) : init?.body,
  });
  const answer = await Promise.race([answering, abortOf(init?.signal)]);
  if (answer instanceof Response) return answer;
  const [status, body = {}, type = "application/json"] = answer;
  const text = typeof body === "string" ? body : JSON.stringify(body);
  const response = new Response(status === 204 || status === 304 ? null : text, {
    status,
    headers: { "content-type": type },
  });
  // Browsers give a 304 response an empty body, which `new Response` doesn't allow.
  return status === 304
    ? Object.defineProperty(response, "body", { value: new Response("").body })
    : response;
}

const abortOf = (signal: AbortSignal | null | undefined) =>
  new Promise<never>((_, reject) => signal?.addEventListener("abort", () => reject(signal.reason)));
