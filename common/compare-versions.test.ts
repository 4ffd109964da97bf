import { expect, test } from "vitest";
import { compareVersions } from "./compare-versions.ts";

test.each([
  ["1.3.1", "1.3.0", 1],
  ["1.10.0", "1.9.9", 1],
  ["1.2.9", "1.3.0", -1],
  ["1.3", "1.3.0", 0],
  ["1.3.0-2", "1.3.0", 1],
  [undefined, "0.0.1", -1],
])("%s against %s is %i", (a, b, order) => {
  expect(compareVersions(a, b)).toBe(order);
});
