import { expect, test } from "vitest";
import { shortCount } from "./short-count.ts";

test.each([
  [999, "999"],
  [1000, "1k"],
  [1299, "1.2k"],
  [9999, "9.9k"],
  [999_999, "999k"],
  [2_500_000, "2.5m"],
  [12_000_000, "12m"],
])("%i is shown as %s", (count, text) => {
  expect(shortCount(count)).toBe(text);
});
