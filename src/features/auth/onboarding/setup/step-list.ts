import { el, fill, icon } from "../../../../core/element.ts";

const STEPS = [
  ["Personal", "Profile info"],
  ["Department", "Your core focus"],
  ["Exams", "Subjects & goals"],
  ["Study Plan", "Timeline & goals"],
  ["Finish", "Complete setup"],
];

/** Shows the progress through the steps: as a list for the pane, and as numbers with a bar for narrow windows. */
export function stepList() {
  const list = el("ol", { className: "steps" });
  const numbers = el("div", { className: "line" });
  const bar = el("i");

  function showStep(current: number) {
    fill(
      list,
      STEPS.map(([title, line], place) => {
        const isDone = place < current;
        return el(
          "li",
          { className: isDone ? "done" : "", ariaCurrent: place === current ? "step" : null },
          el("i", {}, isDone ? icon("check") : place + 1),
          el("span", {}, el("b", { className: "strong" }, title), el("span", { className: "note" }, line)),
        );
      }),
    );
    fill(
      numbers,
      STEPS.map((_, place) =>
        el("span", { className: place <= current ? "lozenge chosen" : "lozenge" }, place + 1),
      ),
    );
    bar.style.width = `${current * 25}%`;
  }
  return {
    list,
    narrow: el(
      "div",
      { className: "narrow-steps", ariaHidden: "true" },
      numbers,
      el("div", { className: "progress" }, bar),
    ),
    showStep,
  };
}
