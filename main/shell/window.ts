import type { Protocol } from "devtools-protocol";
import { toBrowserUrl, toOwnUrl } from "./addresses.ts";
import type { Browser } from "./browser.ts";
import type { Session } from "./connection.ts";
import { createEvents } from "./events.ts";
import type { Rect, ShellWindow, WindowOptions } from "./interface.ts";
import type { PageReport } from "./page-link.ts";

const MINIMUM_SIZE_DELAY_MS = 120;
const CRASH_LOOP_MS = 10_000;

type WindowEvents = Record<
  "first-paint" | "loaded" | "resize" | "move" | "closing" | "closed" | "page-crashed",
  []
> &
  Record<"new-window" | "navigation-refused", [url: string]>;

export interface HostedWindow extends ShellWindow {
  /** Handles what the shell's half in the page has seen. */
  report(report: PageReport): void;
  /** True when the window may go there; otherwise it is reported. */
  permits(url: string): boolean;
  hasClosed(): void;
}

/** Gives the browser's new window its size and place, and keeps an eye on it from then on. */
export async function hostWindow(
  browser: Browser,
  page: Session,
  targetId: string,
  options: WindowOptions,
  send: ShellWindow["send"],
): Promise<HostedWindow> {
  const events = createEvents<WindowEvents>();
  const { windowId, bounds: opened } = await browser.ask("Browser.getWindowForTarget", { targetId });
  let bounds = rectOf(opened);
  let normalBounds = bounds;
  let state: Protocol.Browser.WindowState = "normal";
  let isDestroyed = false;
  let crashedAt = 0;
  let sizeCheck: NodeJS.Timeout | undefined;

  const setState = (windowState: Protocol.Browser.WindowState) => {
    state = windowState;
    browser.tell("Browser.setWindowBounds", { windowId, bounds: { windowState } });
  };
  const setBounds = (rect: Partial<Rect>) => {
    const { x: left, y: top, width, height } = rect;
    browser.tell("Browser.setWindowBounds", { windowId, bounds: { left, top, width, height } });
  };

  function boundsChanged(next: Rect) {
    const isResize = next.width !== bounds.width || next.height !== bounds.height;
    bounds = next;
    if (state === "normal") normalBounds = next;
    events.emit(isResize ? "resize" : "move");
  }

  /** The page can tell where the window is, but not whether it is maximised. */
  async function checkState(next: Rect) {
    const { bounds: now } = await browser.ask("Browser.getWindowBounds", { windowId });
    state = now.windowState ?? "normal";
    boundsChanged(next);
    clearTimeout(sizeCheck);
    if (state === "normal") sizeCheck = setTimeout(keepMinimumSize, MINIMUM_SIZE_DELAY_MS);
  }

  function keepMinimumSize() {
    const width = Math.max(bounds.width, options.minWidth);
    const height = Math.max(bounds.height, options.minHeight);
    if (width !== bounds.width || height !== bounds.height) setBounds({ width, height });
  }

  async function place() {
    const { screenInfos } = await page.ask("Emulation.getScreenInfos");
    const primaryFirst = screenInfos.sort((a, b) => Number(b.isPrimary) - Number(a.isPrimary));
    const areas = primaryFirst.map(({ availLeft, availTop, availWidth, availHeight }) => ({
      x: availLeft,
      y: availTop,
      width: availWidth,
      height: availHeight,
    }));
    const { maximized, ...wanted } = options.place(areas);
    normalBounds = centred({ ...bounds, ...wanted }, wanted.x === undefined ? areas[0] : undefined);
    bounds = normalBounds;
    setBounds(normalBounds);
    if (maximized) setState("maximized");
  }

  page.on("Page.lifecycleEvent", ({ name, frameId }) => {
    if (frameId !== targetId) return;
    if (name === "firstPaint") events.emit("first-paint");
    if (name === "load") events.emit("loaded");
  });
  page.on("Page.windowOpen", ({ url }) => events.emit("new-window", toOwnUrl(url)));
  page.on("Inspector.targetCrashed", () => {
    events.emit("page-crashed");
    // A page that crashes as soon as it is back is left alone: its window can still be closed.
    if (Date.now() - crashedAt > CRASH_LOOP_MS) page.tell("Page.reload", {});
    crashedAt = Date.now();
  });
  await place();

  const window: HostedWindow = {
    on: events.on,
    load: async (url) => void (await page.ask("Page.navigate", { url: toBrowserUrl(url) })),
    send,
    bounds: () => bounds,
    normalBounds: () => normalBounds,
    isMaximized: () => state === "maximized",
    isMinimized: () => state === "minimized",
    isDestroyed: () => isDestroyed,
    maximize: () => setState("maximized"),
    minimize: () => setState("minimized"),
    restore: () => setState("normal"),
    focus: () => page.tell("Page.bringToFront"),
    close: () => page.tell("Page.close"),
    permits(url) {
      if (options.allowNavigation(toOwnUrl(url))) return true;
      events.emit("navigation-refused", toOwnUrl(url));
      return false;
    },
    report(report) {
      if (report.kind === "key") options.onKey(report.key);
      else if (report.kind === "new-window") events.emit("new-window", toOwnUrl(report.url));
      else if (report.kind === "bounds")
        void checkState(report.bounds).catch(() => boundsChanged(report.bounds));
      else if (window.permits(report.url)) void window.load(report.url);
    },
    hasClosed() {
      clearTimeout(sizeCheck);
      events.emit("closing");
      isDestroyed = true;
      events.emit("closed");
    },
  };
  return window;
}

const rectOf = ({ left = 0, top = 0, width = 0, height = 0 }: Protocol.Browser.Bounds): Rect => ({
  x: left,
  y: top,
  width,
  height,
});

/** A window without a place of its own stands in the middle, and is never larger than the display. */
function centred(window: Rect, area: Rect | undefined): Rect {
  if (!area) return window;
  const width = Math.min(window.width, area.width);
  const height = Math.min(window.height, area.height);
  const x = area.x + Math.round((area.width - width) / 2);
  const y = area.y + Math.round((area.height - height) / 2);
  return { x, y, width, height };
}
