import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ZerozireVovude } from "./Mascot.ts";
import { CELEBRATE_MESSAGES, linesFor, type MascotStats } from "./mascot-lines.ts";

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 9, 5, 11, 59) }));
afterEach(() => void vi.useRealTimers());

const known: MascotStats = {
  firstName: "Ada",
  streak: 1,
  tests: 4,
  accuracy: 50,
  hasHistory: true,
  hasActiveSession: false,
};
test.each<[string, Partial<MascotStats>, number, string]>([
  [
    "a test in progress comes first",
    { hasActiveSession: true, streak: 9, hasHistory: false },
    9,
    "in progress",
  ],
  ["then a first visit", { hasHistory: false, streak: 0 }, 9, "first session"],
  ["a week is more than a streak", { streak: 7 }, 9, "7-day streak"],
  ["three days are a streak", { streak: 3 }, 9, "3 days in a row"],
  ["a broken streak", { streak: 0, accuracy: 90 }, 9, "Welcome back, Ada"],
  ["good answers", { accuracy: 80 }, 9, "80% accuracy"],
  ["weak answers", { accuracy: 49 }, 9, "Every mistake"],
  ["none answered yet", { accuracy: 0 }, 11, "Good morning"],
  ["noon", {}, 12, "Afternoon"],
  ["evening", {}, 21, "Evening"],
  ["night", {}, 22, "midnight oil"],
])("%s", (_behaviour, stats, hour, words) => {
  expect(linesFor({ ...known, ...stats }, hour)[0]).toContain(words);
});

test("the mascot's texts depend on the student's statistics", () => {
  const daysAgo = (days: number) => new Date(2026, 9, 5 - days, 20).toISOString();
  const result = (days: number) => ({ timestamp: daysAgo(days), subjects: [{ total: 10, correct: 9 }] });
  localStorage.setItem("vazuzevu_user", JSON.stringify({ name: "  Ada Obi " }));
  localStorage.setItem("test_history", JSON.stringify([result(1), result(2)]));
  expect(ZerozireVovude.gatherStats()).toMatchObject({ firstName: "Ada", streak: 2, accuracy: 90, tests: 2 });
});

test("options can be texts, and an unusable scale counts as 1", () => {
  const mascot = ZerozireVovude.mount(document.body, { bubble: "false", scale: "0" });
  expect(mascot.el.querySelector(".bubble")).toBeNull();
  expect(mascot.el.querySelector<HTMLElement>("div")?.style.getPropertyValue("scale")).toBe("1");
  mascot.destroy();
  const timersWith = (options: Parameters<typeof ZerozireVovude.mount>[1]) => {
    const { destroy } = ZerozireVovude.mount(document.body, options);
    const count = vi.getTimerCount();
    destroy();
    return count;
  };
  expect(timersWith({ autoRotate: "false" })).toBe(timersWith({}) - 1);
});

test("only a celebration replaces a fixed message, and no timer outlives the mascot", () => {
  const mascot = ZerozireVovude.mount(document.body, { message: "<b>Hello</b>" });
  const words = () => mascot.el.querySelector(".bubble")?.textContent ?? "";
  vi.advanceTimersByTime(20_000);
  mascot.refreshMessage();
  vi.advanceTimersByTime(250);
  expect(words()).toBe("<b>Hello</b>");
  mascot.celebrate();
  vi.advanceTimersByTime(1000);
  expect(CELEBRATE_MESSAGES).toContain(words());
  mascot.destroy();
  expect([document.querySelector(".mascot"), vi.getTimerCount()]).toEqual([null, 0]);
  expect(() => ZerozireVovude.mount(null)).toThrow("target element required");
});
