import type { Protocol } from "devtools-protocol";
import { OWN_HOSTS, toBrowserUrl, toOwnUrl } from "./addresses.ts";
import type { Connection } from "./connection.ts";
import type { ShellOptions } from "./interface.ts";
import type { PageLinkToMain } from "./page-link.ts";
import { SHELL_PATH, TOKEN_HEADER } from "./wire.ts";

type Paused = Protocol.Fetch.RequestPausedEvent;
type Header = [name: string, value: string];

/** A sandbox policy whose only effect is that pages can't open windows. */
const NO_WINDOWS: Header = [
  "Content-Security-Policy",
  "sandbox allow-scripts allow-same-origin allow-forms allow-modals allow-downloads allow-pointer-lock allow-presentation",
];

interface WindowGate {
  /** Resolves once the bridge script is set up; no page may load before. */
  ready(): Promise<unknown> | null;
  isMainFrame(frameId: string): boolean;
  permits(url: string): boolean;
}

/** Intercepts the pages' requests: serves own files, adds headers to the API's responses, blocks the rest. */
export async function interceptRequests(
  browser: Connection,
  { serve, responseHeaders, apiOrigins }: ShellOptions,
  link: PageLinkToMain,
  gate: WindowGate,
) {
  const isApi = (url: string) => apiOrigins.some((origin) => url.startsWith(`${origin}/`));

  async function answer(paused: Paused) {
    const { requestId, request, resourceType, frameId } = paused;
    const { url, method } = request;
    if (paused.responseErrorReason) return browser.tell("Fetch.continueRequest", { requestId });
    if (paused.responseStatusCode !== undefined) return changeHeaders(paused);
    if (new URL(url).pathname.startsWith(SHELL_PATH)) return answerPage(paused);

    const isPage = resourceType === "Document" && gate.isMainFrame(frameId);
    if (isPage && !gate.permits(url)) {
      return browser.tell("Fetch.failRequest", { requestId, errorReason: "Aborted" });
    }
    const ready = isPage ? gate.ready() : null;
    if (url !== toOwnUrl(url)) return servePage(paused, ready);
    await ready;
    // The API's CORS settings don't include the pages' origin, so the preflight is handled here.
    if (method === "OPTIONS" && isApi(url)) return fulfill(requestId, 204, responseHeaders(url, []));
    browser.tell("Fetch.continueRequest", { requestId });
  }

  async function servePage({ requestId, request }: Paused, ready: Promise<unknown> | null) {
    const url = toOwnUrl(request.url);
    const [{ type, body, isImmutable }] = await Promise.all([serve(new URL(url)), ready]);
    const headers: Header[] = [
      ["Content-Type", type],
      ["Cache-Control", isImmutable ? "max-age=31536000, immutable" : "no-cache"],
    ];
    await fulfill(requestId, 200, [...responseHeaders(url, headers), NO_WINDOWS], body);
  }

  function changeHeaders({ requestId, request, responseStatusCode, responseHeaders: received }: Paused) {
    const headers = (received ?? []).map(({ name, value }): Header => [name, value]);
    browser.tell("Fetch.continueResponse", {
      requestId,
      responseCode: responseStatusCode,
      responseHeaders: entries(responseHeaders(request.url, headers)),
    });
  }

  /** Requests of the bridge script: synchronous calls, and binary or long results. */
  function answerPage({ requestId, request }: Paused) {
    const isBridge = Object.entries(request.headers).some(
      ([name, value]) => name.toLowerCase() === TOKEN_HEADER && value === link.token,
    );
    const [, kind, name = ""] = new URL(request.url).pathname.slice(SHELL_PATH.length - 1).split("/");
    if (isBridge && kind === "sync") {
      const body = Buffer.from(link.callSync(decodeURIComponent(name), request.postData ?? "{}"));
      return fulfill(requestId, 200, [["Content-Type", "application/json; charset=utf-8"]], body);
    }
    const bytes = isBridge && kind === "answer" ? link.takeBytes(Number(name)) : undefined;
    return fulfill(requestId, bytes ? 200 : 404, [["Content-Type", "application/octet-stream"]], bytes);
  }

  function fulfill(requestId: string, responseCode: number, headers: Header[], body?: Uint8Array) {
    return browser.ask("Fetch.fulfillRequest", {
      requestId,
      responseCode,
      responseHeaders: entries(headers),
      body: body && Buffer.from(body).toString("base64"),
    });
  }

  browser.on("Fetch.requestPaused", (paused) => {
    answer(paused).catch(() => {
      // "Aborted" keeps the current page; other reasons would show the browser's error page.
      browser.tell("Fetch.failRequest", { requestId: paused.requestId, errorReason: "Aborted" });
    });
  });
  await browser.ask("Fetch.enable", {
    patterns: [
      ...OWN_HOSTS.map((host) => ({ urlPattern: `${host}/*` })),
      { urlPattern: `*${SHELL_PATH}*` },
      { urlPattern: "*", resourceType: "Document" },
      ...apiOrigins.flatMap((origin) => [
        { urlPattern: `${origin}/*` },
        { urlPattern: `${origin}/*`, requestStage: "Response" as const },
      ]),
    ],
  });
}

/** Replaces the application's own origin in headers by the one that the browser uses. */
const entries = (headers: Header[]) => headers.map(([name, value]) => ({ name, value: toBrowserUrl(value) }));
