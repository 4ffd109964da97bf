import { expect, test } from "vitest";
import {
  newDraft,
  sessionOf,
  shortageOf,
  subjectsWithoutQuestions,
  type TestDraft,
  totalsOf,
  withChoice,
  withExamBody,
  withMode,
  withoutSubject,
  withPaperYear,
  withSubject,
  withYearCounts,
  yearsToChoose,
} from "./test-draft.ts";

const ENGLISH = "English Language";
const counts = (years: Record<string, number>) =>
  Object.entries(years).map(([year, count]) => ({ year, count }));
const choicesOf = ({ subjects }: TestDraft) =>
  Object.fromEntries(Object.entries(subjects).map(([name, { year, qs, time }]) => [name, [year, qs, time]]));

test("UTME gives English sixty questions, the other exams forty", () => {
  const waec = withSubject(withSubject(withExamBody(newDraft(), "WAEC"), ENGLISH), "Physics");
  expect(choicesOf(waec)).toEqual({ [ENGLISH]: ["Random", "40", "40"], Physics: ["Random", "40", "40"] });
  const utme = withExamBody(withChoice(waec, ENGLISH, { year: "2019" }), "UTME");
  expect(choicesOf(utme)[ENGLISH]).toEqual(["2019", "60", "60"]);
  expect(totalsOf(utme)).toEqual({ questions: 100, minutes: 100 });
});

test("a subject that is chosen again comes last, with a fresh choice", () => {
  const draft = withChoice(withSubject(withSubject(newDraft(), "Physics"), "Biology"), "Physics", {
    qs: "10",
  });
  const again = withSubject(withoutSubject(draft, "Physics"), "Physics");
  expect(Object.entries(choicesOf(again))).toEqual([
    ["Biology", ["Random", "40", "40"]],
    ["Physics", ["Random", "40", "40"]],
  ]);
});

test("a paper takes the newest year for all its subjects, as soon as one is known", () => {
  const chosen = withSubject(withMode(newDraft(), "paper"), "Physics");
  expect(chosen.paperYear).toBe("");
  const physics = withYearCounts(chosen, "Physics", counts({ 2019: 40, 2018: 40, "": 5 }));
  expect(choicesOf(physics).Physics).toEqual(["2019", "40", "40"]);
  const both = withSubject(withPaperYear(physics, "2018"), ENGLISH);
  expect(choicesOf(both)).toEqual({ Physics: ["2018", "40", "40"], [ENGLISH]: ["2018", "60", "60"] });

  const english = withYearCounts(both, ENGLISH, counts({ 2020: 60 }));
  expect(english.paperYear).toBe("2018");
  // The entry must not read "Random" if the test asks for a year without questions.
  expect(yearsToChoose(english, ENGLISH).map(({ year }) => year)).toEqual(["2018", "2020"]);
  expect(choicesOf(withoutSubject(english, "Physics"))).toEqual({ [ENGLISH]: ["2020", "60", "60"] });
});

test("corrections follow the mode until the student decides", () => {
  const exam = withMode(newDraft("practice"), "exam");
  expect([newDraft().instantCorrections, exam.instantCorrections]).toEqual([true, false]);
  expect(sessionOf({ ...exam, instantCorrections: true })).toMatchObject({
    ...{ mode: "exam", examBody: "UTME", instantCorrections: true },
  });
});

test.each([
  ["Random", "40", null],
  ["2019", "40", "Only 25 questions are available for 2019 — this subject will have 25."],
  ["2019", "20", null],
  ["2001", "10", "Physics has no objective questions for 2001 on this computer."],
])("of the year %s, %s questions: %s", (year, qs, remark) => {
  const draft = withChoice(withSubject(newDraft(), "Physics"), "Physics", { year, qs });
  expect(shortageOf(draft, "Physics")).toBeNull();
  const known = withYearCounts(draft, "Physics", counts({ 2019: 25, "": 20 }));
  expect(shortageOf(known, "Physics")).toBe(remark);
  expect(subjectsWithoutQuestions(known)).toEqual(year === "2001" ? ["Physics"] : []);
});
