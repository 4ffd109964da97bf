import { afterEach, expect, test, vi } from "vitest";
import type { Session } from "./connection.ts";
import { hostWindow } from "./window.ts";

afterEach(() => vi.useRealTimers());

test("a crashed page is reloaded, unless it crashed right after a reload", async () => {
  const listeners = new Map<string, () => void>();
  const sent: string[] = [];
  const session = {
    ask: async () => ({ windowId: 1, bounds: {}, screenInfos: [] }),
    tell: (method: string) => sent.push(method),
    on: (event: string, run: () => void) => listeners.set(event, run),
  } as unknown as Session;
  await hostWindow(session, session, "", { place: () => ({ x: 0, y: 0 }) } as never, () => {});
  const crash = () => {
    sent.length = 0;
    listeners.get("Inspector.targetCrashed")?.();
    return sent;
  };

  vi.useFakeTimers();
  expect(crash()).toEqual(["Page.reload"]);
  expect(crash()).toEqual([]);
  vi.advanceTimersByTime(60_000);
  expect(crash()).toEqual(["Page.reload"]);
});
