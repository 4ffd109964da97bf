import { expect, test } from "vitest";
import type { Session } from "./connection.ts";
import { placeWindow } from "./window-place.ts";

const place = { x: 10, y: 20, width: 1200, height: 700 };

async function openWindow() {
  const browser = { windowState: "normal" };
  const ask = async (method: string) => {
    if (method === "Emulation.getScreenInfos") return { screenInfos: [] };
    return { windowId: 1, bounds: { left: 10, top: 20, width: 1200, height: 700, ...browser } };
  };
  const session = { ask, tell: () => {} } as unknown as Session;
  const options = { minWidth: 960, minHeight: 640, place: () => ({ x: 10, y: 20 }) } as never;
  const changes: string[] = [];
  const window = await placeWindow(session, session, "", options, (change) => changes.push(change));
  return { browser, window, changes };
}

test("a window of Windows that is closed while minimised keeps its place", async () => {
  const { browser, window, changes } = await openWindow();
  browser.windowState = "minimized";
  const tray = { x: -32_000, y: -32_000, width: 160, height: 28 };
  await window.report(tray);
  void window.report(tray);
  window.end();
  expect(window.normalBounds()).toEqual(place);
  expect(changes).toEqual([]);
});

test("a window that is closed while maximised keeps its earlier size for later", async () => {
  const { browser, window } = await openWindow();
  browser.windowState = "maximized";
  await window.report({ x: 0, y: 0, width: 1366, height: 768 });
  window.end();
  expect([window.isMaximized(), window.bounds().width]).toEqual([true, 1366]);
  expect(window.normalBounds()).toEqual(place);
});

test("a browser that can't list the displays opens a window that fits, and in the same place the next time", async () => {
  const placed: unknown[] = [];
  const ask = async (method: string) => {
    if (method === "Emulation.getScreenInfos") throw new Error("'Emulation.getScreenInfos' wasn't found");
    if (method === "Runtime.evaluate") return { result: { value: [0, 0, 1366, 768] } };
    return { windowId: 1, bounds: { left: 10, top: 10, width: 800, height: 600 } };
  };
  const session = { ask, tell: (_: string, { bounds }: { bounds: object }) => placed.push(bounds) };
  const options = { place: () => ({ width: 1280, height: 840 }) } as never;
  const page = session as unknown as Session;
  const window = await placeWindow(page, page, "", options, () => {});
  expect(placed).toEqual([{ left: 43, top: 40, width: 1280, height: 688 }]);

  // The content is below the title bar.
  await window.report({ x: 44, y: 60, width: 1280, height: 688 });
  expect(window.bounds()).toEqual({ x: 43, y: 40, width: 1280, height: 688 });
  await window.report({ x: 144, y: 70, width: 1280, height: 688 });
  window.end();
  expect(window.bounds()).toMatchObject({ x: 143, y: 50 });
});
