import { el } from "../../../../core/element.ts";
import { textWithFormulas } from "../../../../core/rich-text.ts";

/** `q`, `options`, and `ans`: the place of the right option, as a number or in digits. */
type QuizQuestion = Record<string, unknown>;

/** Questions to check oneself with, as often as one likes. Nothing is counted. */
export function quizForm(questions: QuizQuestion[]) {
  const asked = questions.map(quizQuestion);
  const _checkQuiz = () => {
    for (const { check } of asked) check();
  };
  return el(
    "div",
    { className: "quiz" },
    asked.map(({ element }) => element),
    el("button", { className: "action", onclick: _checkQuiz }, "Check Answers"),
  );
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
        ? ["✗ Incorrect — Answer: ", textWithFormulas(texts[right] ?? "")]
        : [verdict === "right" ? "✓ Correct!" : "Please select an answer."]),
    );
  }
  const element = el(
    "fieldset",
    {},
    el("legend", { className: "strong" }, `${place + 1}. `, textWithFormulas(String(q ?? ""))),
    choices.map((choice, at) =>
      el("label", { className: "option" }, choice, textWithFormulas(texts[at] ?? "")),
    ),
    feedback,
  );
  return { element, check };
}
