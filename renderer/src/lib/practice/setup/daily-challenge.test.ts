import { expect, test } from "vitest";
import { buildDailyChallenge, pickChallengeSubjects } from "./daily-challenge.ts";

test.each([
  [["Physics"], ["8"]],
  [
    ["Physics", "Art", "Igbo"],
    ["3", "3", "3"],
  ],
  [
    ["Physics", "Art", "Igbo", "Music"],
    ["2", "2", "2", "2"],
  ],
])("the eight questions are shared by %j", (subjects, counts) => {
  const { subjects: choices } = buildDailyChallenge(subjects, new Date());
  expect(Object.values(choices).map(({ qs }) => qs)).toEqual(counts);
});

test("the first four subjects that are on this computer are asked", () => {
  const own = ["English Language", "Literature", "Physics", "Art", "Igbo"];
  expect(pickChallengeSubjects(own, ["literature", "english-language"])).toEqual(own.slice(0, 2));
  expect(pickChallengeSubjects(own, [])).toEqual(own.slice(0, 4));
});
