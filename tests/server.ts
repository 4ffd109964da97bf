/* What the pages' requests meet in a test: nothing, as without a connection, until the test says otherwise. */

export interface Call {
  method: string;
  url: string;
  /** What follows the API's address. */
  path: string;
  headers: Headers;
  body: unknown;
}

type Answer = readonly [status: number, body?: unknown, type?: string] | Response;
type Server = (call: Call) => Answer | Promise<Answer>;

/** What a school's network answers in the server's place until somebody has signed in to it. */
export const WIFI_PAGE: Answer = [
  200,
  "<!doctype html><title>Welcome to the school's Wi-Fi</title>",
  "text/html",
];

let server: Server | null = null;

/** Answers a list that grows with every request made from now on. */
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
  // The application's browser gives it an empty one, which no `Response` of ours may have.
  return status === 304
    ? Object.defineProperty(response, "body", { value: new Response("").body })
    : response;
}

const abortOf = (signal: AbortSignal | null | undefined) =>
  new Promise<never>((_, reject) => signal?.addEventListener("abort", () => reject(signal.reason)));
