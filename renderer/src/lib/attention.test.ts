import { expect, onTestFinished, test, vi } from "vitest";
import { watchAttention } from "./attention.ts";

test("animations rest after a minute without a touch, until the next one", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(document, "hasFocus").mockReturnValue(true);
  let isWatched: boolean | undefined;
  const stop = watchAttention((isNow) => {
    isWatched = isNow;
  });
  vi.advanceTimersByTime(59_000);
  expect(isWatched).toBe(true);
  window.dispatchEvent(new Event("wheel"));
  vi.advanceTimersByTime(59_000);
  expect(isWatched).toBe(true);
  vi.advanceTimersByTime(1000);
  expect(isWatched).toBe(false);
  window.dispatchEvent(new Event("pointermove"));
  expect(isWatched).toBe(true);
  stop();
});
