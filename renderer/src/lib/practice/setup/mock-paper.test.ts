import { expect, test } from "vitest";
import {
  type MockPaper,
  missingIn,
  newMockPaper,
  planOf,
  sessionOf,
  withLength,
  withMoreMinutes,
  withMoreQuestions,
  withShape,
  withSubjectPressed,
} from "./mock-paper.ts";

const FOUR = ["English Language", "Mathematics", "Physics", "Literature in English"];
const jamb: MockPaper = { ...newMockPaper(FOUR), subjects: FOUR };

test.each([
  ["jamb", "full", [60, 40, 40, 40], 120, [40, 27, 27, 27]],
  ["jamb", "half", [30, 20, 20, 20], 60, [20, 13, 13, 13]],
  ["jamb", "quick", [15, 10, 10, 10], 30, [10, 7, 7, 7]],
  ["waec", "full", [50, 50, 50, 50], 105, [26, 26, 26, 26]],
  ["waec", "half", [25, 25, 25, 25], 53, [13, 13, 13, 13]],
  ["waec", "quick", [13, 13, 13, 13], 26, [7, 7, 7, 7]],
  ["neco", "quick", [15, 15, 15, 15], 30, [8, 8, 8, 8]],
  ["custom", "half", [20, 20, 20, 20], 80, [20, 20, 20, 20]],
] as const)("a %s paper of %s length", (shape, length, questions, minutes, shares) => {
  const plan = planOf(withLength(withShape(jamb, shape), length));
  expect(plan.rows.map((row) => row.questions)).toEqual(questions);
  expect(plan.minutes).toBe(minutes);
  expect(plan.rows.map((row) => row.minutes)).toEqual(shares);
});

test.each([
  ["JAMB keeps English", jamb, "English Language", "English is compulsory for JAMB."],
  ["WAEC doesn't", withShape(jamb, "waec"), "English Language", FOUR.slice(1)],
  [
    "a fifth subject waits for a place",
    withShape(jamb, "waec"),
    "Biology",
    "WAEC is 4 subjects. Remove one first.",
  ],
  ["a paper of one's own has room", withShape(jamb, "custom"), "Biology", [...FOUR, "Biology"]],
])("%s", (_behaviour, paper, subject, expected) => {
  const changed = withSubjectPressed(paper, subject);
  expect("refusal" in changed ? changed.refusal : changed.subjects).toEqual(expected);
});

test.each([
  ["custom", [], "Choose at least one subject."],
  ["jamb", FOUR.slice(1), "English is compulsory for JAMB."],
  ["neco", FOUR.slice(1), "Choose 1 more subject."],
  ["waec", FOUR.slice(2), "Choose 2 more subjects."],
  ["jamb", FOUR, null],
] as const)("a %s paper of %j is told what is missing", (shape, subjects, missing) => {
  expect(missingIn({ ...jamb, shape, subjects: [...subjects] })).toBe(missing);
});

test("the student's own question counts have limits, don't change an exam's time, and are reset with the length", () => {
  const more = withMoreQuestions(withMoreQuestions(jamb, "Mathematics", 5), "Mathematics", 5);
  expect(planOf(more)).toMatchObject({ total: 190, minutes: 120 });
  expect(planOf(withMoreQuestions(jamb, "Physics", 500)).total).toBe(240);
  expect(planOf(withLength(more, "full")).total).toBe(180);

  const own = withMoreMinutes(withShape(jamb, "custom"), 5);
  expect(planOf(withMoreQuestions(own, "Physics", 20))).toMatchObject({ total: 100, minutes: 85 });
  expect(planOf(withMoreMinutes(own, -500)).minutes).toBe(10);
});

test("only a JAMB mock opens in the exam hall", () => {
  const now = new Date("2026-10-05T08:00:00.000Z");
  expect(sessionOf(withLength(jamb, "quick"), now)).toMatchObject({
    mode: "exam",
    examBody: "JAMB / UTME",
    cbt: "jamb",
    durationMinutes: 30,
    instantCorrections: false,
    subjects: { "English Language": { year: "Random", qs: "15", time: "10" } },
    startedAt: now.toISOString(),
  });
  expect(sessionOf(withShape(jamb, "neco"), now)).not.toHaveProperty("cbt");
});
