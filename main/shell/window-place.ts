import type { Protocol } from "devtools-protocol";
import type { Session } from "./connection.ts";
import type { Rect, WindowOptions } from "./interface.ts";

/** Waits until the student has finished resizing. */
const MINIMUM_SIZE_DELAY_MS = 120;

/** Some systems place the title bar above the window's bounds, where it could be beyond the display's edge. */
const TITLE_BAR_HEIGHT = 40;

/** Places the new window and tracks its bounds. */
export async function placeWindow(
  browser: Session,
  page: Session,
  targetId: string,
  options: WindowOptions,
  onChange: (change: "resize" | "move") => void,
) {
  const [{ windowId, bounds: opened }, areas] = await Promise.all([
    browser.ask("Browser.getWindowForTarget", { targetId }),
    workAreas(page),
  ]);
  const { maximized, ...wanted } = options.place(areas);
  let bounds = placeFor({ ...rectOf(opened), ...wanted }, wanted.x === undefined ? areas[0] : undefined);
  /** The bounds before maximising, which the browser doesn't report. */
  let normalBounds = bounds;
  let state: Protocol.Browser.WindowState = maximized ? "maximized" : "normal";
  /** Windows reports meaningless bounds for a minimised window. */
  let isMinimized = false;
  /** The last bounds from the page, until it is known whether the window is maximised. */
  let reported: Rect | null = null;
  const withoutFrame = frameRemover(bounds);
  let sizeCheck: NodeJS.Timeout | undefined;

  setBounds(bounds);
  if (maximized) setState("maximized");

  function setBounds({ x: left, y: top, width, height }: Partial<Rect>) {
    browser.tell("Browser.setWindowBounds", { windowId, bounds: { left, top, width, height } });
  }
  function setState(windowState: Protocol.Browser.WindowState) {
    browser.tell("Browser.setWindowBounds", { windowId, bounds: { windowState } });
  }

  function settle() {
    if (!reported || isMinimized) return;
    const isResized = reported.width !== bounds.width || reported.height !== bounds.height;
    const isMoved = reported.x !== bounds.x || reported.y !== bounds.y;
    bounds = reported;
    reported = null;
    if (state === "normal") normalBounds = bounds;
    if (isResized || isMoved) onChange(isResized ? "resize" : "move");
  }

  /** The browser has no minimum size, so a window that is too small is enlarged again. */
  function keepMinimumSize() {
    const width = Math.max(bounds.width, Math.min(options.minWidth, areas[0]?.width ?? Infinity));
    const height = Math.max(bounds.height, Math.min(options.minHeight, areas[0]?.height ?? Infinity));
    if (state === "normal" && (width > bounds.width || height > bounds.height)) setBounds({ width, height });
  }

  return {
    bounds: () => bounds,
    normalBounds: () => normalBounds,
    isMaximized: () => state === "maximized",
    async raise() {
      const now = await browser.ask("Browser.getWindowBounds", { windowId });
      if (now.bounds.windowState === "minimized") setState("normal");
      await page.ask("Page.bringToFront");
    },
    /** Handles bounds from the page, which can't tell whether the window is maximised. */
    async report(seen: Rect) {
      reported = withoutFrame(seen);
      const now = await browser.ask("Browser.getWindowBounds", { windowId });
      isMinimized = now.bounds.windowState === "minimized";
      if (!isMinimized) state = now.bounds.windowState ?? "normal";
      settle();
      clearTimeout(sizeCheck);
      sizeCheck = setTimeout(keepMinimumSize, MINIMUM_SIZE_DELAY_MS);
    },
    /** Applies pending bounds, if the window is closed right after a move. */
    end() {
      clearTimeout(sizeCheck);
      settle();
    },
  };
}

/** Returns the work area of each display, the main one first. */
async function workAreas(page: Session): Promise<Rect[]> {
  const known = await page.ask("Emulation.getScreenInfos").catch(() => null);
  if (!known) return [await ownWorkArea(page)];
  return known.screenInfos
    .sort((a, b) => Number(b.isPrimary) - Number(a.isPrimary))
    .map(({ availLeft, availTop, availWidth, availHeight }) => ({
      x: availLeft,
      y: availTop,
      width: availWidth,
      height: availHeight,
    }));
}

/**
 * Fallback for browsers such as Chromium 120 that can't list the displays: the page's own display. On Linux these
 * browsers also place the title bar at the requested position, so the window ends lower by its height.
 */
async function ownWorkArea(page: Session): Promise<Rect> {
  const { result } = await page.ask("Runtime.evaluate", {
    expression: "[screen.availLeft, screen.availTop, screen.availWidth, screen.availHeight]",
    returnByValue: true,
  });
  const [x, y, width, height] = result.value;
  return { x, y, width, height: height - TITLE_BAR_HEIGHT };
}

/**
 * Some browsers place the window's frame at the requested position but report the position of the content. Without
 * this correction the window would open lower at each start.
 */
function frameRemover(told: Rect) {
  let frame: { left: number; top: number } | null = null;
  return (seen: Rect): Rect => {
    const [left, top] = [seen.x - told.x, seen.y - told.y];
    const isFrame = [left, top].every((size) => size >= 0 && size <= TITLE_BAR_HEIGHT);
    if (isFrame) frame ??= { left, top };
    return { ...seen, x: seen.x - (frame?.left ?? 0), y: seen.y - (frame?.top ?? 0) };
  };
}

const rectOf = ({ left = 0, top = 0, width = 0, height = 0 }: Protocol.Browser.Bounds): Rect => ({
  x: left,
  y: top,
  width,
  height,
});

/** Returns bounds within the work area; centred if the window has no stored position. */
function placeFor(window: Rect, area: Rect | undefined): Rect {
  if (!area) return window;
  const room = area.height - TITLE_BAR_HEIGHT;
  const width = Math.min(window.width, area.width);
  const height = Math.min(window.height, room);
  const x = area.x + Math.round((area.width - width) / 2);
  const y = area.y + TITLE_BAR_HEIGHT + Math.round((room - height) / 2);
  return { x, y, width, height };
}
