import type { Reading } from "../../../../core/data/practicals/practical.ts";
import { el, fill } from "../../../../core/element.ts";
import { repeatingButton } from "../../../../shared/components/ui/repeating-button.ts";
import { type Attempt, isWithin } from "./attempt.ts";
import { boardFor } from "./boards.ts";

/** An instrument whose value rises while its button is held, with a drawing for built-in practicals. */
export function readingStep(title: string, reading: Reading, attempt: Attempt) {
  const { min, max, step, unit, target, tolerance } = reading;
  const draw = boardFor(attempt.practicalId);
  let value = min;

  const figure = el("b", { className: "figure" });
  const filled = el("i");
  const note = el("p", { className: "on-target strong", role: "status" });
  const board = draw && el("div", { className: "board dark" });
  const controls = el(
    "div",
    { className: "line" },
    repeatingButton(`+ ${step} ${unit}`, stepReading),
    el("button", { className: "action", onclick: stopReading }, "Stop / Record"),
  );
  attempt.offer({ stepReading, stopReading });
  refresh();

  function refresh() {
    const isOnTarget = isWithin(value, target, tolerance);
    figure.textContent = value.toFixed(1);
    filled.style.width = `${Math.min(100, Math.max(0, (100 * (value - min)) / (max - min)))}%`;
    filled.className = isOnTarget ? "right" : "";
    note.textContent = (isOnTarget && reading.onTargetNote) || "";
    if (draw && board) fill(board, draw(value, reading));
  }

  function stepReading() {
    value = Math.min(max, value + step);
    refresh();
  }

  function stopReading() {
    const isOnTarget = isWithin(value, target, tolerance);
    attempt.recordScore({ earned: isOnTarget ? 1 : 0, max: 1 });
    const verdict = isOnTarget
      ? " ✓"
      : " (outside tolerance — review the procedure and try the next practical again for practice)";
    note.textContent = "";
    controls.replaceWith(
      el(
        "p",
        { className: `notice ${isOnTarget ? "right" : "wrong"}`, role: "status" },
        `${reading.resultLabel}: ${value.toFixed(1)} ${unit} — target was ${target} ± ${tolerance} ${unit}${verdict}`,
      ),
    );
    attempt.finishStep();
  }

  return [
    el(
      "section",
      { className: "words" },
      el("h1", { className: "title", tabIndex: -1 }, title),
      el("p", { className: "reading" }, reading.instructions),
      el("p", { className: "strong" }, reading.instrument),
      el("p", { className: "value", ariaLive: "polite" }, figure, el("span", { className: "title" }, unit)),
      el("span", { className: "progress" }, filled),
      note,
      controls,
    ),
    board,
  ];
}
