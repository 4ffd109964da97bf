import { el } from "../../../../core/element.ts";

export const scoreBar = (name: string, pct: number, tone = "") =>
  el(
    "li",
    { className: `line score-bar ${tone}` },
    el("span", {}, name),
    el("span", { className: "progress grow" }, el("i", { style: { width: `${pct}%` } })),
    el("b", { className: "label" }, `${pct}%`),
  );
