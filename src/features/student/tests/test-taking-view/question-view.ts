import { type OptionState, optionState } from "~/lib/practice/options.ts";
import { currentQuestion, currentSubject, type Sitting } from "~/lib/practice/sitting/sitting.ts";
import { isAnswerCorrect, letterOf, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import { el, icon } from "../../../../core/element.ts";
import { picturesOf } from "../../../../shared/questions/pictures.ts";
import { explanationText, questionText } from "../../../../shared/questions/question-text.ts";

export function questionView(sitting: Sitting, choose: (option: number) => void) {
  const question = currentQuestion(sitting);
  if (!question) return [];
  return [
    el(
      "div",
      { className: "line" },
      el(
        "div",
        { className: "grow" },
        el("p", { className: "label quiet" }, currentSubject(sitting)?.name.toUpperCase()),
        el("h1", { className: "title" }, `Question ${sitting.position.qIdx + 1}`),
      ),
      el("button", { className: "icon-button", tabIndex: -1, title: "Flag Question" }, icon("flag")),
    ),
    questionText("div", question.text, "question"),
    picturesOf(question.image, "Question diagram"),
    el(
      "div",
      { className: "options" },
      question.options.map((text, at) => option(question, text, at, () => choose(at))),
    ),
    question.locked && verdict(question),
  ];
}

const LOOKS: Record<OptionState, string> = {
  right: "right",
  missed: "right",
  wrong: "wrong",
  dim: "dim",
  chosen: "chosen",
  idle: "",
};

function option(question: StoredQuestion, text: string, at: number, choose: () => void) {
  const look = LOOKS[optionState(question, at)];
  const letter = letterOf(at).toUpperCase();
  const content = [
    el("span", { className: `lozenge ${look}` }, letter),
    " ",
    questionText("span", text, "grow"),
    look === "right" && icon("check"),
    look === "wrong" && icon("x"),
  ];
  if (question.locked) return el("div", { className: `option ${look}` }, content);
  const properties = {
    name: letter,
    className: `option ${look}`,
    ariaPressed: String(look === "chosen"),
    onclick: choose,
  };
  return el("button", properties, content);
}

function verdict(question: StoredQuestion) {
  const isRight = isAnswerCorrect(question);
  const words = isRight
    ? "✓ Correct!"
    : `✗ Incorrect — correct answer: ${question.correctAnswer.toUpperCase()}`;
  return el(
    "div",
    { className: `verdict ${isRight ? "right" : "wrong"}` },
    el("h2", { className: "lead" }, words),
    explanationText(question.explanation || "No explanation available for this question."),
  );
}
