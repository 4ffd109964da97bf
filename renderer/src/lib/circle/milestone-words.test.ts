import { expect, test } from "vitest";
import { ago } from "./ago.ts";
import { initials } from "./initials.ts";
import { milestoneFigure, milestoneLine } from "./milestone-words.ts";

const nothing = { n: null, subject: null, paper: null, score: null };

test.each([
  [{ type: "questions", n: 1000 }, "1k", "Answered 1,000 questions"],
  [{ type: "questions", n: 12_345 }, "12.3k", "Answered 12,345 questions"],
  [{ type: "streak", n: 999 }, "999", "999 days of study in a row"],
  [{ type: "personal_best", subject: "Chemistry", score: 0 }, "0%", "A new personal best in Chemistry"],
  [{ type: "first_paper" }, "Done", "Finished a first paper"],
  [{ type: "paper_done", paper: "WAEC 2026 Biology" }, "Done", "Finished WAEC 2026 Biology"],
  [{ type: "mock_done" }, "Mock", "Sat a full mock exam"],
  [{ type: "of_a_later_version" }, "Done", ""],
])("the milestone %j is %s: %s", (given, figure, line) => {
  const milestone = { ...nothing, ...given };
  expect([milestoneFigure(milestone), milestoneLine(milestone)]).toEqual([figure, line]);
});

const now = new Date(2026, 9, 12, 12).getTime();
const SECOND = 1000;
const HOUR = 3_600_000;

test.each([
  [-5 * HOUR, "now"],
  [59 * SECOND, "now"],
  [60 * SECOND, "1m"],
  [24 * HOUR - SECOND, "23h"],
  [7 * 24 * HOUR - SECOND, "6d"],
  [7 * 24 * HOUR, "5 Oct"],
])("a post from %i ms ago is dated “%s”", (past, words) => {
  expect(ago(new Date(now - past).toISOString(), now)).toBe(words);
});

test("a picture shows the initials of the first and last name", () => {
  expect(["  ada  grace  obi ", "musa", " "].map(initials)).toEqual(["AO", "M", "?"]);
});
