import type { ResultQuestion } from "~/lib/practice/results.ts";
import { type AnswerStatus, getAnswerStatus } from "~/lib/practice/stored-question.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { printedQuestion } from "../../../../shared/questions/printed-question.ts";
import { explanationText } from "../../../../shared/questions/question-text.ts";
import { aiExplanation } from "./ai-explanation.ts";

let questions: ResultQuestion[] = [];
let place = 0;

const subject = el("b", { className: "strong" });
const position = el("span", { className: "note" });
const counter = el("span", { className: "note" });
const previous = moveButton("← Prev", -1);
const next = moveButton("Next →", 1);
next.autofocus = true;
const body = el("div", { className: "body" });
const box: HTMLDialogElement = el(
  "dialog",
  { className: "dialog question-dialog", ariaLabel: "Question" },
  el(
    "header",
    { className: "line" },
    el("p", { className: "grow", role: "status" }, subject, " ", position),
    counter,
    previous,
    next,
    el("button", { className: "icon-button", title: "Close", onclick: () => box.close() }, icon("x")),
  ),
  body,
);

/** Opens a dialog that shows these questions with their answers, starting with the one at index `first`. */
export function openQuestions(chosen: ResultQuestion[], first = 0) {
  questions = chosen;
  document.body.append(box);
  moveTo(first);
  box.showModal();
}

// Listens on the window, because the focused element may have been replaced.
addEventListener("keydown", ({ key }) => {
  const step = { ArrowLeft: -1, ArrowRight: 1 }[key];
  if (step && box.open) moveTo(place + step);
});

function moveTo(wanted: number) {
  const asked = questions[wanted];
  if (!asked) return;
  place = wanted;
  fill(subject, asked.subName);
  fill(position, `Q${place + 1} of ${questions.length}`);
  fill(counter, `${place + 1} / ${questions.length}`);
  // Not `disabled`, because a disabled button would lose the keyboard focus.
  previous.ariaDisabled = String(place === 0);
  next.ariaDisabled = String(place === questions.length - 1);
  fill(body, questionWithAnswer(asked));
  body.scrollTop = 0;
}

function moveButton(words: string, step: number) {
  return el("button", { className: "action compact", onclick: () => moveTo(place + step) }, words);
}

const BADGES: Record<AnswerStatus, [words: string, tone: string]> = {
  correct: ["Correct", "right"],
  wrong: ["Incorrect", "wrong"],
  unanswered: ["Skipped", ""],
};

function questionWithAnswer(asked: ResultQuestion) {
  const { q } = asked;
  const [words, tone] = BADGES[getAnswerStatus(q)];
  return [
    el("p", { className: `pill ${tone}` }, words),
    printedQuestion(q, true),
    q.explanation && [el("h3", { className: "lead" }, "Explanation"), explanationText(q.explanation)],
    aiExplanation(asked),
  ];
}
