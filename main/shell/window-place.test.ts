import { expect, test } from "vitest";
import type { Session } from "./connection.ts";
import { placeWindow } from "./window-place.ts";

test("a window of Windows that is closed while minimised keeps its place", async () => {
  let windowState = "normal";
  const ask = async (method: string) => {
    if (method === "Emulation.getScreenInfos") return { screenInfos: [] };
    return { windowId: 1, bounds: { left: 10, top: 20, width: 1200, height: 700, windowState } };
  };
  const session = { ask, tell: () => {} } as unknown as Session;
  const options = { minWidth: 960, minHeight: 640, place: () => ({ x: 10, y: 20 }) } as never;
  const changes: string[] = [];
  const window = await placeWindow(session, session, "", options, (change) => changes.push(change));

  windowState = "minimized";
  const tray = { x: -32_000, y: -32_000, width: 160, height: 28 };
  await window.report(tray);
  void window.report(tray);
  window.end();
  expect(window.normalBounds()).toEqual({ x: 10, y: 20, width: 1200, height: 700 });
  expect(changes).toEqual([]);
});
