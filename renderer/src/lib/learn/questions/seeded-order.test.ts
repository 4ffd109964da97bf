import { expect, test } from "vitest";
import { fnv1a } from "#common/fnv1a.ts";
import { scrambled, shuffled } from "./seeded-order.ts";

test("a seed gives the same order everywhere", () => {
  const letters = ["A", "B", "C", "D", "E"];
  expect(fnv1a("abc")).toBe(0x1a47e90b);
  expect(shuffled(letters, "abc")).toEqual(["D", "B", "A", "E", "C"]);
  expect(letters).toEqual(["A", "B", "C", "D", "E"]);
  expect(shuffled([], "abc")).toEqual([]);
});

test("items to put in order never start in the right order", () => {
  for (let seed = 0; seed < 100; seed += 1) expect(scrambled(["a", "b"], `s${seed}`)).toEqual(["b", "a"]);
  expect(scrambled(["a", "a"], "s")).toEqual(["a", "a"]);
});
