import { expect, test } from "vitest";
import { subjectMeta, testSubjectMeta } from "./subject-look.ts";

test.each([
  ["Physics", "atom", "atom"],
  ["History", "book", "scroll"],
  ["physics", "book", "book"],
])("%s is shown as %s, on test screens as %s", (name, icon, testIcon) => {
  expect(subjectMeta(name)).toMatchObject({ icon, topic: expect.any(String) });
  expect(testSubjectMeta(name).icon).toBe(testIcon);
});
