import { expect, test } from "vitest";
import { matching } from "./matching.ts";

const entries = [
  { label: "Promotion", words: "business" },
  { label: "Heat", words: "physics kinetic motion" },
  { label: "Simple harmonic motion", words: "physics" },
];
const found = (typed: string) => matching(entries, typed).map(({ label }) => label);

test.each([
  ["MOT", ["Simple harmonic motion", "Promotion", "Heat"]],
  ["motion physics", ["Heat", "Simple harmonic motion"]],
  ["kinetic mot", ["Heat"]],
  [" ", ["Promotion", "Heat", "Simple harmonic motion"]],
  ["optics", []],
])("“%s” finds %o", (typed, labels) => {
  expect(found(typed)).toEqual(labels);
});
