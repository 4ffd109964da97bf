import { expect, test } from "vitest";
import { question, result, running } from "#tests/data.ts";
import { stored } from "~/lib/storage/stored.ts";
import type { SubjectScore } from "../results.ts";
import { buildRetrySession } from "../session-builders.ts";
import { buildDailyChallenge } from "../setup/daily-challenge.ts";
import { sittingOf } from "../sitting/sitting.ts";
import { resultOf } from "../sitting/submission.ts";
import type { TestRun, TestSession } from "../test-session.ts";
import {
  firstFilterFor,
  jambEstimate,
  lossDetail,
  lossTitle,
  summaryOf,
  topicLosses,
} from "./result-summary.ts";

const waves = { topic: "Waves" };
const mixed = result("2026-10-05", {
  Physics: [
    question("1", 0, waves),
    question("2", 1, waves),
    question("3", null, { topic: " Light " }),
    question("4", 1, { topic: "Light", flagged: true }),
    question("5", 2),
  ],
  Art: [question("6", 1, waves), question("7", 0, { flagged: true })],
});

test("a summary counts the questions of all subjects", () => {
  expect(summaryOf(mixed)).toMatchObject({ total: 7, correct: 2, wrong: 4, blank: 1, flagged: 2, pct: 29 });
});

test("a result that came without its questions keeps its score", () => {
  const { questions: _elsewhere, ...pulled } = mixed;
  expect(summaryOf(pulled)).toMatchObject({ total: 7, correct: 2, wrong: 4, blank: 1, pct: 29 });
  const fromThePhone = { ...pulled, subjects: [{ name: "Physics", total: 10, correct: 7 } as SubjectScore] };
  expect(summaryOf(fromThePhone)).toMatchObject({ total: 10, correct: 7, wrong: 3, blank: 0, pct: 70 });
});

test("the topics that cost most come first, each with its own subject", () => {
  expect(topicLosses(mixed).map((loss) => [lossTitle(loss), lossDetail(loss)])).toEqual([
    ["Light", "Missed 2 of 2 · Physics"],
    ["Other Physics questions", "Missed 1 of 1"],
    ["Waves", "Missed 1 of 1 · Art"],
    ["Waves", "Missed 1 of 2 · Physics"],
  ]);
});

test.each([
  [[0, 1, null], "wrong"],
  [[0, null], "unanswered"],
  [[0, 0], "all"],
] as const)("after the answers %j the review opens on “%s”", (answers, filter) => {
  const questions = answers.map((answer, at) => question(`${at}`, answer));
  expect(firstFilterFor(summaryOf(result("2026-10-05", { Art: questions })))).toBe(filter);
});

test("only an exam in four subjects has a UTME mark out of 400, and only for students who sit JAMB", () => {
  const subjects = {
    Art: [question("1", 0), question("2", 1)],
    Music: [question("3", 0)],
    Igbo: [question("4", 1)],
  };
  expect(jambEstimate(result("2026-10-05", subjects))).toBeNull();
  const four = result("2026-10-05", { ...subjects, Physics: [question("5", 0)] });
  expect(jambEstimate(four)).toBe(250);
  expect(jambEstimate({ ...four, examBody: "WAEC" })).toBeNull();
  expect(jambEstimate({ ...four, instantCorrections: true })).toBeNull();
  for (const [exams, estimate] of [
    [["WAEC", "NECO"], null],
    [["WAEC", "JAMB"], 250],
  ] as const) {
    stored.userStats.write({ exams: [...exams] });
    expect(jambEstimate(four)).toBe(estimate);
  }
});

test("the few questions of a daily challenge give no UTME mark", () => {
  const names = ["Art", "Music", "Igbo", "Physics"];
  const allRight = (each: number) =>
    result(
      "2026-10-05",
      Object.fromEntries(names.map((name) => [name, Array(each).fill(question(name, 0))])),
    );
  const { subjects } = buildDailyChallenge(names, new Date());
  const challenge = allRight(Number(subjects.Art?.qs));
  expect(jambEstimate(challenge)).toBeNull();
  expect(jambEstimate({ ...challenge, examBody: "UTME" })).toBe(400);
  expect(jambEstimate(allRight(10))).toBe(400);
});

test("a drill of old mistakes has no UTME mark, even with four subjects", () => {
  const missed = Object.fromEntries(
    ["Art", "Music", "Igbo", "Physics"].map((name) => [name, [question(name, 1)]]),
  );
  const { run } = running(missed);
  const drill = sittingOf(buildRetrySession(missed, Object.keys(missed)) as TestSession, run as TestRun, 0);
  expect(jambEstimate(resultOf(drill, new Date()))).toBeNull();
});
