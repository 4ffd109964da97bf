import { withoutDollars } from "~/lib/tutor/dollar-formulas.ts";
import { el } from "../../../../core/element.ts";
import { textWithFormulas } from "../../../../core/rich-text.ts";

/** Has `q`, `options` and `ans`, the right option's index as a number or a string. */
type QuizQuestion = Record<string, unknown>;

/** The questions of the quiz on screen. */
let asked: ReturnType<typeof quizQuestion>[] = [];

/** A quiz that students can repeat. The results aren't stored. */
export function quizForm(questions: QuizQuestion[]) {
  asked = questions.map(quizQuestion);
  return el(
    "div",
    { className: "quiz" },
    asked.map(({ element }) => element),
    el("button", { className: "action", onclick: _checkQuiz }, "Check Answers"),
  );
}

export function _checkQuiz() {
  for (const { check } of asked) check();
}

function quizQuestion({ q, options, ans }: QuizQuestion, place: number) {
  const texts = Array.isArray(options) ? options.map(String) : [];
  const right = Number(ans ?? Number.NaN);
  const choices = texts.map(() => el("input", { type: "radio", name: `question-${place}` }));
  const feedback = el("p", { className: "label feedback", role: "status" });

  function check() {
    const chosen = choices.findIndex(({ checked }) => checked);
    const verdict = chosen === -1 ? "" : chosen === right ? "right" : "wrong";
    feedback.className = `label feedback ${verdict}`;
    feedback.replaceChildren(
      ...(verdict === "wrong"
        ? ["✗ Incorrect — Answer: ", quizText(texts[right])]
        : [verdict === "right" ? "✓ Correct!" : "Please select an answer."]),
    );
  }
  const element = el(
    "fieldset",
    {},
    el("legend", { className: "strong" }, `${place + 1}. `, quizText(q)),
    choices.map((choice, at) => el("label", { className: "option" }, choice, quizText(texts[at]))),
    feedback,
  );
  return { element, check };
}

/** Formulas may also stand between single dollar signs. */
const quizText = (text: unknown) => textWithFormulas(withoutDollars(String(text ?? "")));
