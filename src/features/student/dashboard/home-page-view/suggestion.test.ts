/*
 * Checks the text of the suggestion for a table of subjects and earlier tests. The time is passed
 * in, so the waits are exact and don't depend on the day of the run.
 */
import { expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import { getDynamicSuggestion } from "./suggestion.ts";

const now = new Date("2026-10-05T12:00:00.000Z");
/** A test with a score of 50%. */
const testIn = (subject: string, hoursAgo: number) =>
  result(new Date(now.getTime() - hoursAgo * 3_600_000).toISOString(), {
    [subject]: [question("a", 0), question("b", 1)],
  });

// A row holds the end of the test's name, the student's subjects, the tests as subject and hours
// ago, and the expected text. Biology's newer test counts, so 72 hours give 3 days; 36 hours are
// 1.5 days, rounded to 2. Minus 2 hours puts a test after `now`.
test.each([
  [
    "the one that has waited longest",
    ["Art", "Biology", "Music"],
    [
      ["Art", 20],
      ["Biology", 72],
      ["Biology", 90],
    ],
    "You haven't studied Biology in 3 days (last: 50%). Review it today.",
  ],
  [
    "a day and a half as two days",
    ["Art"],
    [["Art", 36]],
    "You haven't studied Art in 2 days (last: 50%). Review it today.",
  ],
  ["what was studied today", ["Art"], [["Art", 2]], "Nice work studying Art today. Keep it up!"],
  [
    "before any test the first",
    ["Art", "Biology"],
    [["Music", 90]],
    "You haven't studied Art yet. Start your first session!",
  ],
  ["no subject", [], [["Art", 2]], "Add subjects in Subject Manager to get suggestions."],
  [
    "none whose test lies ahead, by a clock that was wrong",
    ["Art"],
    [["Art", -2]],
    "Great job — all your subjects are up to date!",
  ],
] as [string, string[], [string, number][], string][])("suggests %s", (_what, subjects, tests, text) => {
  const history = tests.map(([subject, hoursAgo]) => testIn(subject, hoursAgo));
  expect(getDynamicSuggestion(subjects, history, now).text).toBe(text);
});
