import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import {
  FEEDBACK_SOUNDS,
  type FeedbackEvent,
  feedback,
  getFeedbackPrefs,
  setFeedbackPrefs,
} from "./feedback.ts";

const files = Object.keys(import.meta.glob("../../public/audio/*.m4a"));
const played: string[] = [];

beforeAll(() => void vi.useFakeTimers());
afterAll(() => void vi.useRealTimers());
beforeEach(() => {
  vi.advanceTimersByTime(10_000);
  vi.spyOn(HTMLMediaElement.prototype, "play").mockImplementation(async function (this: HTMLMediaElement) {
    played.push(`${new URL(this.src).pathname} at ${this.volume}`);
  });
});
afterEach(() => {
  played.length = 0;
});

test("a quickly repeated event plays its sound once", () => {
  feedback("answer.correct");
  vi.advanceTimersByTime(100);
  feedback("answer.correct");
  feedback("system.success");
  vi.advanceTimersByTime(50);
  feedback("answer.correct");
  expect(played).toEqual(Array(3).fill("/audio/success.m4a at 0.5"));
});

test("with sound off nothing plays, and switching it on is heard at once", () => {
  setFeedbackPrefs({ soundEnabled: false });
  feedback("system.success");
  expect(setFeedbackPrefs({ soundEnabled: true })).toEqual({ soundEnabled: true, volume: 0.5 });
  feedback("system.success");
  expect(played).toHaveLength(1);
});

test("a volume beyond the limits plays at the limit", () => {
  for (const volume of [1.5, -1]) {
    setFeedbackPrefs({ volume });
    feedback("test.complete");
  }
  expect(played).toEqual(["/audio/test-complete.m4a at 1", "/audio/test-complete.m4a at 0"]);
  localStorage.setItem("vazuzevu_feedback_prefs", "{");
  expect(getFeedbackPrefs()).toEqual({ soundEnabled: true, volume: 0.5 });
});

test("every sound that an event names has its file", () => {
  for (const event of Object.keys(FEEDBACK_SOUNDS)) feedback(event as FeedbackEvent);
  const heard = new Set(played.map((line) => `../../public${line.split(" ")[0]}`));
  expect([...heard].sort()).toEqual(files);
});
