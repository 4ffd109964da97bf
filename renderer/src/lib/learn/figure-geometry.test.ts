import { expect, test } from "vitest";
import { axisTicks, curvePieces, plotOf, readoutText, ticksFrom } from "./figure-geometry.ts";

test.each<[number, number, number[]]>([
  [-5, 5, [-4, -2, 0, 2, 4]],
  [0, 10, [0, 2, 4, 6, 8, 10]],
  [0, 1, [0, 0.2, 0.4, 0.6, 0.8, 1]],
  [-3.14, 3.14, [-2, 0, 2]],
  [0, 100, [0, 20, 40, 60, 80, 100]],
])("an axis from %d to %d has round numbers", (min, max, ticks) => {
  expect(axisTicks([min, max])).toEqual(ticks);
});

test("an axis with too many or endless ticks is refused", () => {
  expect(() => ticksFrom(0, 1e9, 1)).toThrow();
  expect(() => ticksFrom(0, 10, 0)).toThrow();
  expect(() => axisTicks([5, 1])).toThrow();
  expect(axisTicks([1e17, 1e17 + 16]).length).toBeLessThan(60);
});

test("a curve is broken at its pole", () => {
  const pieces = curvePieces({}, { x: [-5, 5], y: [-5, 5] }, (x) => 1 / x);
  expect(pieces.map((piece) => Math.sign(piece[0]?.[0] ?? 0))).toEqual([-1, 1]);
});

test("an axis outside the window lies on the nearer edge", () => {
  expect(plotOf({ x: [2, 8], y: [1, 5] }).axes).toEqual({ x: 38, y: 224 });
  expect(plotOf({ x: [-8, -2], y: [-5, -1] }).axes).toEqual({ x: 348, y: 14 });
});

test.each([
  [3, "3"],
  [-1.25, "−1.25"],
  [1 / 3, "0.333"],
  [Number.POSITIVE_INFINITY, "—"],
  [Number.NaN, "—"],
])("a readout shows %d as %s", (value, shown) => {
  expect(readoutText("Area = {w*h} cm²", () => value)).toBe(`Area = ${shown} cm²`);
});
