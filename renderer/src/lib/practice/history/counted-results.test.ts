import { expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import type { TestResult } from "../results.ts";
import { historySummary, trendOf } from "./performance.ts";
import { computeOverallStats, computeSubjectPerf, detectWeakness } from "./statistics.ts";

type Answers = (number | null)[];
const taken = (day: number, answers: Answers, more: Partial<TestResult> = {}) => ({
  ...result(`2026-10-0${day}`, { Chemistry: answers.map((answer, at) => question(`${at}`, answer)) }),
  ...more,
});
const exam = taken(1, [0, 0, 1, 1]);
const study = { mode: "study" };

test("of practice only the answered questions count, and less than half of it gives no score", () => {
  const barelyBegun = taken(3, [0, 0, null, null, null, null], study);
  const halfDone = taken(2, [0, 0, 1, null, null, null], study);
  const untouched = taken(4, [null, null], study);
  const history = [untouched, barelyBegun, halfDone, exam];
  expect(computeSubjectPerf(history)).toEqual([
    { name: "Chemistry", total: 9, correct: 6, answered: 9, pct: 67 },
  ]);
  expect(computeOverallStats(history)).toMatchObject({ totalQuestions: 9, masteryPct: 67, testsTaken: 4 });
  expect(trendOf(history)).toEqual([50, 67]);
  expect(detectWeakness(history, ["Chemistry"])).toEqual({ subject: "Chemistry", avg: 59, sampleSize: 2 });
  // The best score is never below the average, though the whole test has 33%.
  expect(historySummary(history)).toMatchObject({ avgPct: 59, bestPct: 67, tests: 4 });
});

test("a subject of which practice asked only the first question isn't the weakest", () => {
  const answers = (...given: Answers) => given.map((answer, at) => question(`${at}`, answer));
  const practice = result("2026-10-05", { Art: answers(0, 0, 1), Music: answers(1, null, null) }, "study");
  expect(detectWeakness([practice], ["Art", "Music"])).toEqual({ subject: "Art", avg: 67, sampleSize: 1 });
});

test("in an exam a blank is a wrong answer, but not an answered question", () => {
  const history = [taken(2, [0, null, null, null]), exam];
  expect(computeOverallStats(history)).toMatchObject({ totalQuestions: 5, masteryPct: 38, bestScorePct: 50 });
  expect(trendOf(history)).toEqual([50, 25]);
});

test.each<[string, Partial<TestResult>, number]>([
  ["an exam that showed answers at once", { mode: "exam", instantCorrections: true }, 100],
  ["practice that showed them at the end", { mode: "practice", instantCorrections: false }, 50],
  ["older practice", { mode: "practice" }, 100],
  ["an older drill of mistakes", { mode: "exam", missedOnly: true }, 100],
])("%s is recognised", (_kind, more, pct) => {
  expect(trendOf([taken(1, [0, null], more)])).toEqual([pct]);
});
