import { expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import type { PaperSource } from "../test-session.ts";
import { historyDetail, historySummary, historyTitle, testKind, trendOf } from "./performance.ts";

const scoring = (pct: number) =>
  result("2026-10-05", {
    Art: Array.from({ length: 100 }, (_, at) => question(`${at}`, at < pct ? 0 : 1)),
  });
const source = { examBody: "jamb", year: "2018", title: "Objective paper" } as PaperSource;
const both = { Art: [question("1", 0)], Music: [question("2", 1)] };

test.each([
  ["seven tests are too few to compare", [80, 80, 80, 80, 80, 60, 60], null],
  ["eight tests compare five with three", [80, 80, 80, 80, 80, 60, 60, 60], 20],
  ["what is older than ten tests no longer counts", [...Array(10).fill(50), 0, 0], 0],
])("%s", (_rule, scores, change) => {
  expect(historySummary(scores.map(scoring)).change).toBe(change);
});

test("the trend runs from the oldest to the newest of twelve tests", () => {
  const history = Array.from({ length: 13 }, (_, at) => scoring(at));
  expect(trendOf(history)).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0]);
});

test.each([
  ["paper", { ...result("2026-10-05", both, "exam"), source }],
  ["paper", result("2026-10-05", both, "paper")],
  ["mock", result("2026-10-05", both, "exam")],
  ["practice", result("2026-10-05", { Art: both.Art }, "exam")],
  ["practice", result("2026-10-05", both, "study")],
])("a test counts as “%s”", (kind, taken) => {
  expect(testKind(taken)).toBe(kind);
});

test("a test is named after its paper, or its subjects", () => {
  const taken = result("2026-10-05", both, "study");
  expect(historyTitle(taken)).toEqual({ title: "Art, Music", detail: "2 subjects" });
  expect(historyTitle({ ...taken, source })).toEqual({
    title: "JAMB 2018 · Objective paper",
    detail: "Art, Music",
  });
  expect(historyDetail(taken)).toMatch(/^2 subjects · Practice · .+ · 1\/2 correct · 1m 0s$/);
});
