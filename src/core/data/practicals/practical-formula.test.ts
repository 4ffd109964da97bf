import { expect, test } from "vitest";
import { type DerivedFormula, evaluateDerivedFormula } from "./practical-formula.ts";

const titre: DerivedFormula = { op: "subtract", args: ["final", "initial"], clampMin: 0 };
const square: DerivedFormula = { op: "pow", args: ["period", 2], round: 2 };
const of = (op: string, ...args: number[]) => ({ op, args }) as DerivedFormula;

test.each<[string, DerivedFormula, Record<string, number>, number]>([
  ["a titre", titre, { final: 24.5, initial: 0 }, 24.5],
  ["a titre is never negative", titre, { final: 0, initial: 3 }, 0],
  ["a square to two places", square, { period: 1.98 }, 3.92],
  ["a missing column counts as 0", of("add", 2), {}, 2],
  ["a sum of nothing", of("add"), {}, 0],
  ["a product of nothing", of("multiply"), {}, 1],
  ["a product", of("multiply", 2, 3, 4), {}, 24],
  ["a power without exponent", of("pow", 7), {}, 7],
  ["one quotient after the other", of("divide", 24, 3, 2), {}, 4],
  ["a division by zero", of("divide", 5, 0), {}, Number.POSITIVE_INFINITY],
  ["nothing divided by nothing", of("divide", 0, 0), {}, Number.NaN],
  ["minus infinity is clamped", { ...of("divide", -5, 0), clampMin: 0 }, {}, 0],
  [
    "a formula whose limits the server sends as null",
    { ...of("add", -2.5), clampMin: null, round: null },
    {},
    -2.5,
  ],
  ["halves go up", { ...of("add", -2.5), round: 0 }, {}, -2],
  ["an operation of a later version", of("log", 5), {}, 0],
])("%s", (_case, formula, row, value) => {
  expect(evaluateDerivedFormula(formula, row)).toBe(value);
});
