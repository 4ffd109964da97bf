import { expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import { historySummary, trendOf } from "./performance.ts";
import { computeOverallStats, computeSubjectPerf, detectWeakness } from "./statistics.ts";

const answers = (...given: (number | null)[]) => given.map((answer, at) => question(`${at}`, answer));
const exam = result("2026-10-05", { Chemistry: answers(0, 0, 1, 1) });
const drillOf = (...given: (number | null)[]) => ({
  ...result("2026-10-06", { Chemistry: answers(...given) }),
  missedOnly: true,
});
const blankDrill = {
  ...result("2026-10-07", { Chemistry: answers(null), Art: answers(null) }),
  missedOnly: true,
};

test("of a drill of old mistakes only the answered questions count, and averages leave it out", () => {
  const history = [blankDrill, drillOf(0, 0, null, null, null, null), exam];
  expect(computeSubjectPerf(history)).toEqual([{ name: "Chemistry", total: 6, correct: 4, pct: 67 }]);
  expect(computeOverallStats(history)).toMatchObject({ totalQuestions: 6, masteryPct: 67, testsTaken: 3 });
  expect(detectWeakness(history)).toEqual({ subject: "Chemistry", avg: 50, sampleSize: 1 });
  expect(historySummary(history)).toMatchObject({ avgPct: 50, bestPct: 50, tests: 3 });
  expect(trendOf(history)).toEqual([50]);
});

test("a drill that was answered to its end counts like any other test", () => {
  expect(historySummary([drillOf(0, 0, 0), exam])).toMatchObject({ avgPct: 75, bestPct: 100 });
});
