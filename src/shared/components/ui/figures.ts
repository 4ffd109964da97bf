import { el } from "../../../core/element.ts";

/** A few numbers side by side, each above what it counts. */
export const figures = (...counts: [name: string, figure: string | number][]) =>
  el(
    "dl",
    { className: "figures" },
    counts.map(([name, figure]) =>
      el("div", {}, el("dt", { className: "note" }, name), el("dd", {}, figure)),
    ),
  );
