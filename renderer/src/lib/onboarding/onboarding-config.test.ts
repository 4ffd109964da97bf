import { expect, test } from "vitest";
import { canProceedFromSubjects, getSubjectCap, toggleSubject } from "./onboarding-config.ts";

test.each([
  [true, "art", ["JAMB", "WAEC"], 9],
  [true, "art", ["Post UTME"], 4],
  [true, "art", ["BECE"], 4],
  [true, null, [], 4],
  [false, "art", ["JAMB"], 13],
  [false, "science", [], 9],
  [false, "commercial", [], 5],
  [false, null, ["WAEC"], 4],
] as const)("on an exam track (%s), %s for %j takes %i subjects", (isOnTrack, department, exams, cap) => {
  expect(getSubjectCap(isOnTrack, department, [...exams])).toBe(cap);
});

test("a student chooses up to the cap, and always English", () => {
  const full = ["English Language", "Physics", "Biology", "Chemistry"];
  expect(toggleSubject("Geography", full, 4)).toEqual(full);
  expect(toggleSubject("English Language", full, 4)).toEqual(full);
  expect(toggleSubject("Physics", full, 4)).toEqual(["English Language", "Biology", "Chemistry"]);
  expect([0, 1, 4, 5].map((count) => canProceedFromSubjects(count, 4))).toEqual([false, true, true, false]);
});
