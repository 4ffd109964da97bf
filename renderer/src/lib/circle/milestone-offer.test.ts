import { expect, test } from "vitest";
import { historyItemPct, type TestResult } from "../practice/results.ts";
import { offerFor } from "./milestone-offer.ts";

type Line = [name: string, correct: number, total: number];

const taken = (id: string, lines: Line[], given: Partial<TestResult> = {}): TestResult => ({
  id,
  timestamp: `2026-10-${id}`,
  mode: "exam",
  timeTaken: 60,
  subjects: lines.map(([name, correct, total]) => ({
    name,
    correct,
    total,
    wrong: total - correct,
    unanswered: 0,
    score: 0,
  })),
  ...given,
});
const earlier = (...lines: Line[]) => lines.map((line, day) => taken(`0${day + 1}`, [line]));
const source = { kind: "paper", examBody: "waec", year: "2026" } as TestResult["source"];
const FOUR: Line[] = ["English", "Biology", "Physics", "Chemistry"].map((name) => [name, 25, 45]);

test.each([
  [
    "the hundredth question, whatever the score",
    [["Physics", 1, 30]],
    earlier(["Music", 9, 80]),
    "questions:100",
  ],
  ["only the largest count", [["Physics", 90, 450]], earlier(["Music", 9, 90]), "questions:500"],
  ["a count that is reached exactly", [["Physics", 2, 20]], earlier(["Music", 9, 80]), "questions:100"],
  ["no count that was reached before", [["Physics", 2, 20]], earlier(["Music", 9, 100]), null],
  ["a first paper", [["Physics", 4, 10]], [], "first_paper"],
  ["nothing under 40 %", [["Physics", 3, 10]], [], null],
  [
    "a personal best after three tests",
    [["Physics", 15, 20]],
    earlier(["Physics", 14, 20], ["Physics", 9, 20], ["Physics", 8, 20]),
    "personal_best:20",
  ],
  [
    "no personal best for the same again",
    [["Physics", 14, 20]],
    earlier(["Physics", 14, 20], ["Physics", 9, 20], ["Physics", 8, 20]),
    null,
  ],
  ["a full mock", FOUR, earlier(["Music", 9, 600]), "mock_done:20"],
] as [string, Line[], TestResult[], string | null][])("a test earns %s", (_what, lines, history, key) => {
  expect(offerFor(taken("20", lines), history, "attempt")?.key ?? null).toBe(key);
});

test("a finished paper can be shared under its printed name, but not if it was only studied", () => {
  const history = earlier(["Music", 9, 100]);
  const paper = taken("20", [["Physics", 30, 50]], { source });
  expect(offerFor(paper, history, "attempt")).toEqual({
    key: "paper_done:20",
    claim: { type: "paper_done", attemptId: "attempt" },
    milestone: { type: "paper_done", paper: "WAEC 2026 Physics", n: null, subject: null, score: null },
    pct: 60,
  });
  expect(offerFor({ ...paper, mode: "study" }, history, "attempt")).toBeNull();
  expect(offerFor(paper, history, "attempt", true)).toBeNull();
  const worse = earlier(["Physics", 9, 50], ["Physics", 8, 50], ["Physics", 7, 50]);
  expect(offerFor(paper, worse, "attempt")?.milestone).toMatchObject({
    type: "personal_best",
    paper: "WAEC 2026 Physics",
  });
});

test("blank questions earn nothing, and practice that ended early is no finished paper", () => {
  const withBlanks = (unanswered: number, given: Partial<TestResult>) => {
    const { subjects, ...others } = taken("20", [["Physics", 25, 55]], { source, ...given });
    return { ...others, subjects: subjects.map((line) => ({ ...line, unanswered })) };
  };
  const history = earlier(["Music", 9, 70]);
  const keyOf = (result: TestResult) => offerFor(result, history, "attempt")?.key;
  expect(keyOf(withBlanks(26, { mode: "paper" }))).toBe("paper_done:20");
  expect(keyOf(withBlanks(26, { mode: "practice" }))).toBeUndefined();
  expect(keyOf(withBlanks(25, { mode: "practice" }))).toBe("questions:100");
});

test("the score to share is the one that the result shows", () => {
  const result = taken("20", [["Physics", 23, 40]], { source });
  expect(offerFor(result, earlier(["Music", 9, 100]), "attempt")?.pct).toBe(historyItemPct(result));
  expect(historyItemPct(result)).toBe(58);
});
