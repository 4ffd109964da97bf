import { expect, test } from "vitest";
import { isValidSlug, toSlug } from "./slugs.ts";

test.each([
  ["Biology", "biology"],
  ["English  Language", "english-language"],
  ["Use of English", "english-language"],
  ["Further Maths", "further-mathematics"],
  ["Christian Religious Knowledge", "crs"],
  ["Physics/Chemistry", "physics-chemistry"],
  ["Ridev Irizidizuv", "lekki-headmaster"],
  ["constructor", "constructor"],
  [undefined, ""],
])("%s is stored under %s", (name, slug) => {
  expect(toSlug(name)).toBe(slug);
});

test("a slug that isn't plain can't be used in a path", () => {
  const refused = ["../../etc/passwd", "..\\up", "a/b", "Maths", "", "-x", "a".repeat(81), "biology\n", null];
  expect(["mathematics", "english-language", "a".repeat(80)].filter(isValidSlug)).toHaveLength(3);
  expect(refused.filter(isValidSlug)).toEqual([]);
});
