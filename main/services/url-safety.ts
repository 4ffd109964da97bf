import { isAbsolute, relative } from "node:path";
import { DEVELOPMENT_SERVER, PAGE_ORIGIN } from "#common/settings.ts";
import type { RendererMode } from "./application.ts";

const EXTERNAL_SCHEMES = ["https:", "http:", "mailto:"];
const MAX_URL_LENGTH = 4096;

/** Only these links are passed to the operating system, which would run programs for some other schemes. */
export const isSafeExternalUrl = (url: unknown) =>
  typeof url === "string" &&
  url.length <= MAX_URL_LENGTH &&
  URL.canParse(url) &&
  EXTERNAL_SCHEMES.includes(new URL(url).protocol);

/** True if the window may navigate to the URL. Only the application's own pages, as pages can use the bridge. */
export function isInAppNavigation(url: string, mode: RendererMode) {
  if (!URL.canParse(url)) return false;
  const { protocol, host, origin } = new URL(url);
  if (mode === "development") return origin === DEVELOPMENT_SERVER;
  if (mode === "legacy") return protocol === "file:";
  return `${protocol}//${host}` === PAGE_ORIGIN;
}

export function isInsideRoot(root: string, candidate: string) {
  const path = relative(root, candidate);
  return !path.startsWith("..") && !isAbsolute(path);
}
