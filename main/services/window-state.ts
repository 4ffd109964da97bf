import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { readJsonFile } from "../read-json-file.ts";
import type { Rect, ShellWindow } from "../shell/interface.ts";

/** The smallest window size that the screens support. */
export const MIN_WIDTH = 960;
export const MIN_HEIGHT = 640;

const DEFAULTS: WindowState = { width: 1280, height: 840 };
const SAVE_DELAY_MS = 400;

/** The share of the window that must be visible, so that the student can find and move it. */
const MIN_VISIBLE_SHARE = 1 / 4;
const MIN_VISIBLE_HEIGHT = 48;

export interface WindowState {
  x?: number;
  y?: number;
  width: number;
  height: number;
  isMaximized?: boolean;
}

const fileIn = (userData: string) => join(userData, "window-state.json");

/** Returns the last window position, unless it is outside all connected displays. */
export function load(userData: string, displays: Rect[] = []): WindowState {
  const saved = read(userData);
  if (!saved) return { ...DEFAULTS };
  const state = {
    ...saved,
    width: Math.max(saved.width, MIN_WIDTH),
    height: Math.max(saved.height, MIN_HEIGHT),
  };
  if (displays.length === 0 || isOnSomeDisplay(state, displays)) return state;
  const { x, y, ...unplaced } = state;
  return unplaced;
}

function save(userData: string, window: ShellWindow | null) {
  if (!window || window.isDestroyed()) return;
  const isMaximized = window.isMaximized();
  const { x, y, width, height } = isMaximized ? window.normalBounds() : window.bounds();
  try {
    writeFileSync(fileIn(userData), JSON.stringify({ x, y, width, height, isMaximized }));
  } catch {
    // Not worth an error message: the window then opens at its earlier position.
  }
}

/** Debounces writes while the window is dragged; `flush` writes at once. */
export function createDebouncedSave(
  userData: string,
  getWindow: () => ShellWindow | null,
  delayMs = SAVE_DELAY_MS,
) {
  let timer: NodeJS.Timeout | undefined;
  const flush = () => {
    clearTimeout(timer);
    save(userData, getWindow());
  };
  const saveSoon = () => {
    clearTimeout(timer);
    timer = setTimeout(flush, delayMs);
  };
  return Object.assign(saveSoon, { flush });
}

function read(userData: string) {
  const saved = readJsonFile<WindowState>(fileIn(userData));
  return typeof saved?.width === "number" && typeof saved.height === "number" ? saved : null;
}

function isOnSomeDisplay({ x, y, width, height }: WindowState, displays: Rect[]) {
  if (typeof x !== "number" || typeof y !== "number") return false;
  return displays.some((area) => {
    const across = Math.min(x + width, area.x + area.width) - Math.max(x, area.x);
    const down = Math.min(y + height, area.y + area.height) - Math.max(y, area.y);
    const isEnough = across * down >= width * height * MIN_VISIBLE_SHARE;
    return across > 0 && down >= MIN_VISIBLE_HEIGHT && isEnough;
  });
}
