import { expect, test, vi } from "vitest";
import { coverageOf, getCoverageSummary, getMarkedTopics, setMarkedTopic } from "./syllabus-coverage.ts";

const now = Date.parse("2026-03-02T12:00:00Z");
const skill = { skillId: "cells", topic: "Cells", part: "" };
const known = (attempts: number, recall: number) => ({
  theta: Math.log(recall / (1 - recall)),
  halfLife: 1,
  lastSeen: now,
  attempts,
});

test.each([
  ["strong", known(8, 0.9), false],
  ["strong", known(8, 0.9), true],
  ["covered", known(8, 0.7), false],
  ["covered", known(3, 0.9), true],
  ["started", known(3, 0.9), false],
  ["covered", undefined, true],
  ["not-started", undefined, false],
] as const)("a skill is %s after %o, ticked off: %s", (status, state, marked) => {
  expect(coverageOf(skill, state, marked, now).status).toBe(status);
});

test("the summary lists the least covered subject first, and leaves out those without a syllabus", async () => {
  const sizes: Record<string, number> = { Physics: 1, Biology: 3, Chemistry: 3, Music: 0 };
  const getLearningEvents = vi.fn(async () => []);
  const getSkillUniverse = async (subject: string) =>
    Array.from({ length: sizes[subject] ?? 0 }, (_, at) => ({ ...skill, skillId: `${subject}-${at}` }));
  vi.stubGlobal("vazuzevu", { query: { getLearningEvents, getSkillUniverse } });
  setMarkedTopic("Physics", "Physics-0", true);
  setMarkedTopic("Biology", "Biology-2", true);
  setMarkedTopic("Chemistry", "Chemistry-0", true);

  const summary = await getCoverageSummary(["Physics", "Biology", "Music", "Chemistry"]);
  expect(summary.map(({ subject, percent }) => [subject, percent])).toEqual([
    ["Biology", 33],
    ["Chemistry", 33],
    ["Physics", 100],
  ]);
  // The default limit would leave out the newest answers of a long log.
  expect(getLearningEvents).toHaveBeenCalledWith(100_000);
});

test("without the question bank the summary is empty", async () => {
  expect(await getCoverageSummary(["Physics"])).toEqual([]);
});

test("ticked skills are stored for each subject", () => {
  setMarkedTopic("Agricultural Science", "soil", true);
  setMarkedTopic("Agricultural Science", "crops", true);
  setMarkedTopic("Agricultural Science", "soil", false);
  expect(localStorage.getItem("vazuzevu_covered_agricultural-science")).toBe('["crops"]');
  expect(getMarkedTopics("Biology").size).toBe(0);
});
