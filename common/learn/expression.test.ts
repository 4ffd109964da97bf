import { expect, test } from "vitest";
import { evaluateExpression } from "./expression.ts";

test.each([
  ["-2^2", -4],
  ["2^3^2", 512],
  ["2^-1", 0.5],
  ["2*-3", -6],
  ["--2", 2],
  ["1+2*3-4/2", 5],
  ["1.", 1],
  [".5*2", 1],
  ["max(1, 5, 3)", 5],
  ["min(2)", 2],
  ["log(1000)", 3],
  ["ln(e)", 1],
  ["round(2.5)", 3],
  ["round(-2.5)", -2],
  ["floor(-1.5)", -2],
  ["sin (0) ", 0],
  ["sqrt(16, 2)", 4],
  ["a*x^2+b", 19],
  ["1/0", Number.POSITIVE_INFINITY],
  ["0/0", Number.NaN],
])("%s is %d", (source, value) => {
  expect(evaluateExpression(source, { a: 2, b: 1, x: 3 })).toBe(value);
});

test("a figure's own variable comes before a constant of that name", () => {
  expect(evaluateExpression("e+pi*0", { e: 7 })).toBe(7);
});

test.each([
  ["2+", "unexpected character at 2"],
  ["(1+2", "expected ) at 4"],
  ["foo", "unknown name foo at 3"],
  ["foo+", "unknown name foo at 3"],
  ["bar(1)", "unknown function bar at 3"],
  ["constructor(1)", "unknown function constructor at 11"],
  ["toString", "unknown name toString at 8"],
  ["sqrt()", "unexpected character at 5"],
  ["2x", "trailing input at 1"],
  ["1e3", "trailing input at 1"],
  ["\t1", "unexpected character at 0"],
  ["x=>alert(1)", "unknown name x at 1"],
])("%j can't be read: %s", (source, reason) => {
  expect(() => evaluateExpression(source)).toThrow(new Error(`expr "${source}": ${reason}`));
});

test("a formula that would keep the page busy is refused", () => {
  expect(() => evaluateExpression("(".repeat(100_000))).toThrow("too long");
});
