import { isAnswered, letterOf, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import { type Child, el } from "../../core/element.ts";
import { passagePanel } from "./passage-panel.ts";
import { picturesOf } from "./pictures.ts";
import { questionText } from "./question-text.ts";

/** Shows a question to read, without controls. `isMarked` shows the right answer and the student's. */
export const printedQuestion = (question: StoredQuestion, isMarked: boolean): Child[] => [
  foldedPassage(question),
  questionText("div", question.text, "question"),
  picturesOf(question.image, "Question diagram"),
  el(
    "div",
    { className: "options printed" },
    question.options.map((text, at) => option(text, at, isMarked ? markOf(question, at) : undefined)),
  ),
];

/** Closed at first, because neighbouring questions often share a passage. */
function foldedPassage({ group, clozeGap }: StoredQuestion) {
  if (!group?.body) return null;
  const { panel, renderQuestionContext } = passagePanel();
  renderQuestionContext(group, clozeGap);
  panel.open = false;
  panel.classList.add("folded");
  return panel;
}

interface Mark {
  look: "right" | "wrong";
  words: string;
}

function markOf({ correctAnswer, answer }: StoredQuestion, at: number): Mark | undefined {
  if (letterOf(at) === correctAnswer) return { look: "right", words: "Correct" };
  return isAnswered({ answer }) && answer === at ? { look: "wrong", words: "Your answer" } : undefined;
}

const option = (text: string, at: number, mark?: Mark) =>
  el(
    "div",
    { className: `option ${mark?.look ?? ""}` },
    el("span", { className: "grow" }, `${letterOf(at).toUpperCase()}. `, questionText("span", text)),
    mark && el("span", { className: "label" }, mark.words),
  );
