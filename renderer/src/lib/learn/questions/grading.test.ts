import { expect, test } from "vitest";
import type { LessonAnswer, LessonQuestion } from "#common/learn/questions.ts";
import { grade } from "./grading.ts";
import { readNumber } from "./read-number.ts";

test.each([
  ["0.5", 0.5],
  [".5", 0.5],
  ["1/2", 0.5],
  ["1 1/2", 1.5],
  ["-2 1 / 4", -2.25],
  ["−3", -3],
  ["+7", 7],
  ["1,234,567", 1234567],
  ["12 000", 12000],
  ["3 x 10^8", 3e8],
  ["-3 × 10^2", -300],
  ["2.5*10^(-3)", 0.0025],
  ["3x10-4", 0.0003],
  ["5 KG", 5],
  ["5kg", 5],
])("%s is read as %d", (typed, value) => {
  expect(readNumber(typed, "kg")).toBe(value);
});

test.each(["1/0", "1,2345", "five", "5 m", "", "kg", "1e5", "--2"])("%s is no number", (typed) => {
  expect(readNumber(typed, "kg")).toBeNaN();
});

const about = { id: "q", stem: "?", skill: "s" };
const option = (id: string, correct: boolean) => ({ id, correct, text: id, why: `why ${id}` });
const choice: LessonQuestion = { ...about, mode: "choice", options: [option("a", true), option("b", false)] };
const multi: LessonQuestion = {
  ...about,
  mode: "multi",
  options: [option("a", true), option("b", false), option("c", true)],
};
const number: LessonQuestion = {
  ...about,
  mode: "number",
  answer: 9.8,
  tolerance: 0.1,
  traps: [{ value: -9.8, why: "the sign" }],
};
const text: LessonQuestion = {
  ...about,
  mode: "text",
  accept: ["newton's law"],
  traps: [{ value: "Ohm's law", why: "another" }],
};
const order: LessonQuestion = { ...about, mode: "order", items: ["1", "2", "1"], why: "by size" };
const match: LessonQuestion = {
  ...about,
  mode: "match",
  pairs: [
    { left: "constructor", right: "makes" },
    { left: "b", right: "B" },
  ],
  why: "each its own",
};

const RIGHT = true;
const WRONG = false;
test.each<[string, LessonQuestion, LessonAnswer, boolean, string | null]>([
  ["the right option", choice, { mode: "choice", id: "a" }, RIGHT, "why a"],
  ["another option", choice, { mode: "choice", id: "b" }, WRONG, "why b"],
  ["all right options", multi, { mode: "multi", ids: ["c", "a", "gone"] }, RIGHT, null],
  ["one option too many", multi, { mode: "multi", ids: ["c", "b", "a"] }, WRONG, "why b"],
  ["one too few", multi, { mode: "multi", ids: ["a"] }, WRONG, "why c"],
  ["a number near enough", number, { mode: "number", raw: "9.7" }, RIGHT, null],
  ["a sum with its currency", number, { mode: "number", raw: "N9.80" }, RIGHT, null],
  ["a known mistake", number, { mode: "number", raw: "-9.8" }, WRONG, "the sign"],
  ["another number", number, { mode: "number", raw: "9.69" }, WRONG, null],
  ["words in a student's spelling", text, { mode: "text", raw: " Newton’s  LAW !! " }, RIGHT, null],
  ["a known mistake in words", text, { mode: "text", raw: "ohm's law." }, WRONG, "another"],
  ["the right order", order, { mode: "order", items: ["1", "2", "1"] }, RIGHT, "by size"],
  ["another order", order, { mode: "order", items: ["1", "1", "2"] }, WRONG, "by size"],
  ["every pair", match, { mode: "match", pairs: { constructor: "makes", b: "B" } }, RIGHT, "each its own"],
  [
    "two pairs exchanged",
    match,
    { mode: "match", pairs: { constructor: "B", b: "makes" } },
    WRONG,
    "each its own",
  ],
])("%s", (_case, question, answer, correct, feedback) => {
  expect(grade(question, answer)).toEqual({ correct, feedback, valid: true });
});

test.each<[string, LessonQuestion, LessonAnswer]>([
  ["an unknown option", choice, { mode: "choice", id: "z" }],
  ["no option", multi, { mode: "multi", ids: [] }],
  ["no number", number, { mode: "number", raw: "ten" }],
  ["only signs", text, { mode: "text", raw: " ?!" }],
  ["an item missing", order, { mode: "order", items: ["1", "2"] }],
  ["an item without its match", match, { mode: "match", pairs: { b: "B" } }],
  ["an answer to another kind of question", choice, { mode: "text", raw: "a" }],
])("%s can't be marked", (_case, question, answer) => {
  expect(grade(question, answer)).toEqual({ correct: false, feedback: null, valid: false });
});
