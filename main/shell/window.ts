import { toBrowserUrl, toOwnUrl } from "./addresses.ts";
import type { Session } from "./connection.ts";
import { createEvents } from "./events.ts";
import type { ShellWindow, WindowOptions } from "./interface.ts";
import type { PageReport } from "./page-link.ts";
import { placeWindow } from "./window-place.ts";

const CRASH_LOOP_MS = 10_000;

type WindowEvents = Record<
  "first-paint" | "loaded" | "resize" | "move" | "closing" | "closed" | "page-crashed",
  []
> &
  Record<"new-window" | "navigation-refused", [url: string]>;

export interface HostedWindow extends ShellWindow {
  /** Handles a report from the bridge script. */
  report(report: PageReport): void;
  /** Returns true if the window may open this URL; otherwise emits an event. */
  permits(url: string): boolean;
  hasClosed(): void;
}

/** Wraps the browser's new window as the application's `ShellWindow`. */
export async function hostWindow(
  browser: Session,
  page: Session,
  targetId: string,
  options: WindowOptions,
  send: ShellWindow["send"],
): Promise<HostedWindow> {
  const events = createEvents<WindowEvents>();
  const place = await placeWindow(browser, page, targetId, options, events.emit);
  let isDestroyed = false;
  let crashedAt = 0;
  let isLoading = true;

  page.on("Page.lifecycleEvent", ({ name, frameId }) => {
    if (frameId !== targetId) return;
    if (name === "init" || name === "load") isLoading = name === "init";
    if (name === "firstPaint") events.emit("first-paint");
    if (name === "load") events.emit("loaded");
  });
  page.on("Page.windowOpen", ({ url }) => events.emit("new-window", toOwnUrl(url)));
  page.on("Inspector.targetCrashed", () => {
    events.emit("page-crashed");
    // Not reloaded again if it crashed right after a reload; the window can still be closed.
    if (Date.now() - crashedAt > CRASH_LOOP_MS) page.tell("Page.reload", {});
    crashedAt = Date.now();
  });

  const load = async (url: string) => void (await page.ask("Page.navigate", { url: toBrowserUrl(url) }));
  function permits(url: string) {
    if (options.allowNavigation(toOwnUrl(url))) return true;
    events.emit("navigation-refused", toOwnUrl(url));
    return false;
  }

  return {
    on: events.on,
    load,
    send,
    bounds: place.bounds,
    normalBounds: place.normalBounds,
    isMaximized: place.isMaximized,
    isLoading: () => isLoading,
    isDestroyed: () => isDestroyed,
    focus: () => void place.raise().catch(() => {}),
    close: () => page.tell("Page.close"),
    permits,
    report(report) {
      if (report.kind === "key") options.onKey(report.key);
      else if (report.kind === "new-window") events.emit("new-window", toOwnUrl(report.url));
      // Fails only if the window was closed meanwhile, which stores its bounds as well.
      else if (report.kind === "bounds") void place.report(report.bounds).catch(() => {});
      else if (permits(report.url)) void load(report.url).catch(() => {});
    },
    hasClosed() {
      place.end();
      events.emit("closing");
      isDestroyed = true;
      events.emit("closed");
    },
  };
}
