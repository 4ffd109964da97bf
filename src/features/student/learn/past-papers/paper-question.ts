import type { StoredQuestion } from "~/lib/practice/stored-question.ts";
import { el, fill } from "../../../../core/element.ts";
import { printedQuestion } from "../../../../shared/questions/printed-question.ts";
import { explanationText } from "../../../../shared/questions/question-text.ts";

/** Shows its answer on a press anywhere on it, and hides it on the next one. */
export function paperQuestion(question: StoredQuestion, place: number) {
  const entry = el("li", { onclick: toggleReveal });
  let isOpen = false;
  draw();
  return entry;

  function toggleReveal({ target }: Event) {
    // The passage has a fold of its own, and who marks words wants to copy them.
    if (target instanceof Element && target.closest("details")) return;
    if (getSelection()?.isCollapsed === false) return;
    isOpen = !isOpen;
    draw();
  }

  function draw() {
    fill(
      entry,
      el("h2", { className: "label quiet" }, `Q${place + 1}`),
      printedQuestion(question, isOpen),
      isOpen &&
        question.explanation && [
          el("h3", { className: "lead" }, "Explanation"),
          explanationText(question.explanation),
        ],
      // Its press is the entry's.
      el(
        "button",
        { name: "reveal", className: "link", ariaExpanded: String(isOpen) },
        isOpen ? "Hide the answer" : "Click to reveal answer →",
      ),
    );
  }
}
