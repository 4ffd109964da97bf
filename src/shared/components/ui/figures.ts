import { el } from "../../../core/element.ts";

/** A row of numbers, each with its label below. */
export const figures = (...counts: [name: string, figure: string | number][]) =>
  el(
    "dl",
    { className: "figures" },
    counts.map(([name, figure]) =>
      el("div", {}, el("dt", { className: "note" }, name), el("dd", {}, figure)),
    ),
  );
