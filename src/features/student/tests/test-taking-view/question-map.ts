import { currentQuestions, type Sitting } from "~/lib/practice/sitting/sitting.ts";
import { getAnswerStatus, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import { el, fill } from "../../../../core/element.ts";

/** The questions of one subject as an answer sheet. */
export function questionMap(jumpTo: (question: number) => void) {
  const cells = el("div", { className: "cells" });
  let subject = -1;
  const parts = [el("h2", { className: "label" }, "Question Map"), cells, legend()];
  return { parts, draw };

  function draw(sitting: Sitting) {
    const questions = currentQuestions(sitting);
    const { subIdx, qIdx } = sitting.position;
    if (subject !== subIdx)
      fill(
        cells,
        questions.map((_, at) => cell(at)),
      );
    subject = subIdx;
    for (const [at, question] of questions.entries()) {
      const element = cells.children[at] as HTMLButtonElement;
      const state = stateOf(question);
      element.className = `lozenge ${at === qIdx ? "chosen" : state}`;
      element.ariaCurrent = at === qIdx ? "true" : null;
      element.ariaLabel = `Question ${at + 1}, ${state || "pending"}`;
    }
    cells.children[qIdx]?.scrollIntoView({ block: "nearest" });
  }

  function cell(at: number) {
    return el("button", { onclick: () => jumpTo(at) }, at + 1);
  }
}

/** Wrong answers are shown only for questions that have already been corrected. */
const stateOf = (question: StoredQuestion) => {
  const status = getAnswerStatus(question);
  if (status === "unanswered") return "";
  return question.locked && status === "wrong" ? "wrong" : "answered";
};

const LEGEND = { chosen: "Current", answered: "Answered", "": "Pending" };

const legend = () =>
  el(
    "p",
    { className: "legend note" },
    Object.entries(LEGEND).map(([state, name]) =>
      el("span", {}, el("i", { className: `lozenge ${state}` }), name),
    ),
  );
