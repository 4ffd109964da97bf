import {
  AUTH_SERVICE_SOURCE,
  DEVELOPMENT_SERVER,
  FILE_ORIGIN,
  PAGE_ORIGIN,
  QUOTATIONS_ORIGIN,
  VIDEO_EMBEDS,
} from "#common/settings.ts";
import type { ShellOptions } from "../shell/interface.ts";
import type { Application, RendererMode } from "./application.ts";

type Run = Pick<Application, "mode" | "apiOrigin">;

/** Adds CORS headers to the API's responses, so that our pages can read them, and the content-security policy to others. */
export function responseHeaders({ mode, apiOrigin }: Run): ShellOptions["responseHeaders"] {
  const apiHosts = [`${apiOrigin}/`, `${QUOTATIONS_ORIGIN}/`];
  const grant = grantTo(PAGE_ORIGINS[mode]);
  const managed = new Set(grant.map(([name]) => name.toLowerCase()));
  const policy = contentPolicy({ mode, apiOrigin });
  return (url, headers) =>
    apiHosts.some((host) => url.startsWith(host))
      ? // The server's own header is removed: the browser rejects a response with two.
        [...headers.filter(([name]) => !managed.has(name.toLowerCase())), ...grant]
      : [...headers.filter(([name]) => name !== POLICY), [POLICY, policy]];
}

/** The origins whose responses get these headers, beside the application's own pages. */
export const originsWithOurHeaders = ({ mode, apiOrigin }: Run) => [
  apiOrigin,
  QUOTATIONS_ORIGIN,
  ...(mode === "development" ? [DEVELOPMENT_SERVER] : []),
];

const PAGE_ORIGINS: Record<RendererMode, string> = {
  shipping: PAGE_ORIGIN,
  development: DEVELOPMENT_SERVER,
  legacy: FILE_ORIGIN,
};

const POLICY = "Content-Security-Policy";

const grantTo = (origin: string): [string, string][] => [
  ["Access-Control-Allow-Origin", origin],
  ["Access-Control-Allow-Credentials", "true"],
  ["Access-Control-Allow-Headers", "Content-Type, Authorization, x-session-id, If-None-Match"],
  ["Access-Control-Expose-Headers", "ETag"],
  ["Access-Control-Allow-Methods", "GET, POST, PUT, PATCH, DELETE, OPTIONS"],
  ["Cross-Origin-Resource-Policy", "cross-origin"],
];

export function contentPolicy({ mode, apiOrigin }: Run) {
  const own = ["'self'", "file:", "app:"];
  const only = (wanted: RendererMode, ...sources: string[]) => (mode === wanted ? sources : []);
  const directives: [name: string, ...sources: string[]][] = [
    ["default-src", ...own],
    ["script-src", ...own, "'unsafe-inline'", ...only("development", "'unsafe-eval'")],
    ["style-src", ...own, "'unsafe-inline'"],
    ["img-src", ...own, "data:", "blob:", "https:"],
    ["font-src", ...own, "data:"],
    ["media-src", ...own, "data:", "blob:", "https:"],
    [
      "connect-src",
      ...own,
      apiOrigin,
      AUTH_SERVICE_SOURCE,
      QUOTATIONS_ORIGIN,
      ...only("development", DEVELOPMENT_SERVER, DEVELOPMENT_SERVER.replace("http", "ws")),
    ],
    ["frame-src", "'self'", ...VIDEO_EMBEDS],
    ["object-src", "'none'"],
    ["base-uri", "'self'"],
    ["form-action", "'self'"],
  ];
  return directives.map((directive) => `${directive.join(" ")};`).join(" ");
}
