import type { StoredQuestion } from "~/lib/practice/stored-question.ts";
import { el, fill } from "../../../../core/element.ts";
import { printedQuestion } from "../../../../shared/questions/printed-question.ts";
import { explanationText } from "../../../../shared/questions/question-text.ts";

/** A question whose answer is shown or hidden by a click anywhere on it. */
export function paperQuestion(question: StoredQuestion, place: number) {
  const entry = el("li", { onclick: toggleReveal });
  let isOpen = false;
  draw();
  return entry;

  function toggleReveal({ target }: Event) {
    // Clicks on the passage open or close it, and selecting text isn't a click.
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
      // Has no listener of its own, because its click reaches the surrounding element.
      el(
        "button",
        { name: "reveal", className: "link", ariaExpanded: String(isOpen) },
        isOpen ? "Hide the answer" : "Click to reveal answer →",
      ),
    );
  }
}
