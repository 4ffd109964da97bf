import type { Protocol } from "devtools-protocol";
import type { Session } from "./connection.ts";
import type { Rect, WindowOptions } from "./interface.ts";

/** Long enough for the student to have let go of the window's edge. */
const MINIMUM_SIZE_DELAY_MS = 120;

/** Some systems put it above what they call the window, and above the display's edge nobody could reach it. */
const TITLE_BAR_HEIGHT = 40;

/** Puts the browser's new window in its place, and knows from then on where it is. */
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
  /** The browser forgets these while the window is maximised. */
  let normalBounds = bounds;
  let state: Protocol.Browser.WindowState = maximized ? "maximized" : "normal";
  /** Where Windows puts it meanwhile is no place to come back to. */
  let isMinimized = false;
  /** Where the page last saw its window, until it is known whether that is the maximised place. */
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

  /** The browser has no smallest size of its own, so a window that was made too small springs back. */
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
    /** The page tells where its window is, but can't tell whether it is maximised. */
    async report(seen: Rect) {
      reported = withoutFrame(seen);
      const now = await browser.ask("Browser.getWindowBounds", { windowId });
      isMinimized = now.bounds.windowState === "minimized";
      if (!isMinimized) state = now.bounds.windowState ?? "normal";
      settle();
      clearTimeout(sizeCheck);
      sizeCheck = setTimeout(keepMinimumSize, MINIMUM_SIZE_DELAY_MS);
    },
    /** A window that is closed right after a move keeps the place it was moved to. */
    end() {
      clearTimeout(sizeCheck);
      settle();
    },
  };
}

/** The part of each display that windows may use, the main one first. */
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
 * Browsers such as Chromium 120 don't list the displays, but each page knows its own. On Linux they also put the title
 * bar where they are told to put the window, which then ends as much lower.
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
 * Some browsers put the window's frame where they are told to put the window, and then say where the window is. Stored
 * like that, it would open lower at each start.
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

/** A window without a place of its own stands in the middle of the display, and never reaches beyond it. */
function placeFor(window: Rect, area: Rect | undefined): Rect {
  if (!area) return window;
  const room = area.height - TITLE_BAR_HEIGHT;
  const width = Math.min(window.width, area.width);
  const height = Math.min(window.height, room);
  const x = area.x + Math.round((area.width - width) / 2);
  const y = area.y + TITLE_BAR_HEIGHT + Math.round((room - height) / 2);
  return { x, y, width, height };
}
