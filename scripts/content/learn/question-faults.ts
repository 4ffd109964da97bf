import type { LessonQuestion } from "#common/learn/questions.ts";
import { grade } from "../../../renderer/src/lib/learn/questions/grading.ts";
import { figureFaults } from "./figure-faults.ts";

/** Checks a valid question's content, such as whether its answer is marked as right by the application. */
export function questionFaults(question: LessonQuestion): string[] {
  const { stem, figure } = question;
  const faults = [...answerFaults(question), ...(figure ? figureFaults(figure) : [])];
  if (!figure && /\b(see|as|the \w+) above\b|\bthis (graph|figure|table|diagram)\b/i.test(stem))
    faults.push("questions also come alone, in reviews and unit tests: the stem must say everything itself");
  return faults;
}

function answerFaults(question: LessonQuestion) {
  switch (question.mode) {
    case "choice":
    case "multi": {
      const { mode, options } = question;
      const right = options.filter(({ correct }) => correct).length;
      return [
        ...repeated(options.map(({ id }) => id)),
        ...repeated(options.map(({ text }) => text)),
        ...(mode === "choice" && right !== 1 ? [`${right} options are right`] : []),
        ...(mode === "multi" && (right === 0 || right === options.length)
          ? ["some options must be right and some wrong"]
          : []),
      ];
    }
    case "number":
    case "text": {
      const { mode, traps = [] } = question;
      return traps
        .filter(({ value, why }) => grade(question, { mode, raw: String(value) }).feedback !== why)
        .map(({ value }) => `the trap ${value} counts as right, or as one before it`);
    }
    case "order":
      return repeated(question.items);
    case "match":
      return [
        ...repeated(question.pairs.map(({ left }) => left)),
        ...repeated(question.pairs.map(({ right }) => right)),
      ];
  }
}

function repeated(texts: string[]) {
  const read = texts.map((text) => text.trim().toLowerCase());
  return texts
    .filter((_, place) => read.indexOf(read[place] ?? "") < place)
    .map((text) => `"${text}" is there twice`);
}
