import type { PageMessage, PageSettings } from "../wire.ts";
import { reportBounds } from "./bounds.ts";
import { guardLinks } from "./guards.ts";
import { takeKeys } from "./keys.ts";
import { linkToMain, type PageLink } from "./link.ts";

/** Passed by a function around the bridge script, so that page scripts can't read it. */
declare const PAGE_SETTINGS: PageSettings;

/** Prepares the document before its own scripts run. Returns null in frames, which can't call the main process. */
export function connectPage(): PageLink | null {
  const scope = globalThis as unknown as Record<string, unknown>;
  const binding = scope[PAGE_SETTINGS.binding] as (text: string) => void;
  delete scope[PAGE_SETTINGS.binding];
  const post = (message: PageMessage) => binding(JSON.stringify(message));

  takeKeys(post, PAGE_SETTINGS);
  if (window !== window.top) return null;
  guardLinks(post);
  reportBounds(post);
  return linkToMain(post, PAGE_SETTINGS);
}
