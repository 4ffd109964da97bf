import type { LessonAnswer, LessonQuestion, QuestionOf } from "#common/learn/questions.ts";
import { NAIRA, readNumber } from "./read-number.ts";

export interface GradeResult {
  correct: boolean;
  /** Explanation for the student, in inline markup. */
  feedback: string | null;
  /** False if the answer can't be marked, such as a text in place of a number or an incomplete match. */
  valid: boolean;
}

const INVALID: GradeResult = { correct: false, feedback: null, valid: false };

const marked = (correct: boolean, feedback: string | null = null): GradeResult => ({
  correct,
  feedback,
  valid: true,
});

/** Marks an answer. Numbers and words may be written in any usual way. */
export function grade(question: LessonQuestion, answer: LessonAnswer): GradeResult {
  if (question.mode === "choice" && answer.mode === "choice") return gradeChoice(question, answer.id);
  if (question.mode === "multi" && answer.mode === "multi") return gradeChoices(question, answer.ids);
  if (question.mode === "number" && answer.mode === "number") return gradeNumber(question, answer.raw);
  if (question.mode === "text" && answer.mode === "text") return gradeText(question, answer.raw);
  if (question.mode === "order" && answer.mode === "order") return gradeOrder(question, answer.items);
  if (question.mode === "match" && answer.mode === "match") return gradeMatch(question, answer.pairs);
  return INVALID;
}

/** Returns the right-hand text that the student matched with a left-hand one. */
export const chosenFor = (left: string, pairs: Record<string, string>) =>
  // `hasOwn`, because every object has a property "constructor", which may also be a text.
  Object.hasOwn(pairs, left) ? pairs[left] : undefined;

function gradeChoice({ options }: QuestionOf<"choice">, chosen: string) {
  const option = options.find(({ id }) => id === chosen);
  return option ? marked(option.correct, option.why ?? null) : INVALID;
}

function gradeChoices({ options }: QuestionOf<"multi">, chosen: string[]) {
  if (chosen.length === 0) return INVALID;
  const mistaken = options.find(({ id, correct }) => chosen.includes(id) !== correct);
  return marked(!mistaken, mistaken?.why ?? null);
}

function gradeNumber({ answer, tolerance = 0, unit, traps }: QuestionOf<"number">, typed: string) {
  const value = readNumber(typed.replace(NAIRA, ""), unit);
  if (Number.isNaN(value)) return INVALID;
  const isMet = (target: number) =>
    Math.abs(value - target) <= tolerance + 1e-9 * Math.max(1, Math.abs(target));
  if (isMet(answer)) return marked(true);
  return marked(false, traps?.find((trap) => isMet(trap.value))?.why);
}

function gradeText({ accept, traps }: QuestionOf<"text">, typed: string) {
  const words = normalised(typed);
  if (words === "") return INVALID;
  if (accept.some((accepted) => normalised(accepted) === words)) return marked(true);
  return marked(false, traps?.find(({ value }) => normalised(value) === words)?.why);
}

const normalised = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/[‘’]/g, "'")
    .replace(/[−–]/g, "-")
    // The lookbehind keeps this linear: the match starts only at the first of several signs.
    .replace(/(?<![.!?])[.!?]+$/, "")
    .trim()
    .replace(/\s+/g, " ");

function gradeOrder({ items, why }: QuestionOf<"order">, given: string[]) {
  if (given.length !== items.length) return INVALID;
  return marked(
    items.every((item, at) => item === given[at]),
    why,
  );
}

function gradeMatch({ pairs, why }: QuestionOf<"match">, chosen: Record<string, string>) {
  if (pairs.some(({ left }) => !chosenFor(left, chosen))) return INVALID;
  return marked(
    pairs.every(({ left, right }) => chosenFor(left, chosen) === right),
    why,
  );
}
