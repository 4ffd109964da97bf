import { expect, test } from "vitest";
import { clockFace, formatClock } from "./clock-text.ts";

test.each([
  [3725, "1:02:05"],
  [3599, "59:59"],
  [59, "00:59"],
  [-3, "00:00"],
])("%i seconds read %s", (seconds, text) => {
  expect(formatClock(seconds)).toBe(text);
});

test("a countdown shows long times in minutes, without hours", () => {
  expect([clockFace(1500), clockFace(10_800)]).toEqual(["25:00", "180:00"]);
});
