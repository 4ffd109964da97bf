import { type Child, el, icon } from "../../../core/element.ts";

/** Headline of a page, the way back from it, and what stands beside it. */
export const pageHead = (back: HTMLElement, title: Child, below: Child, ...beside: Child[]) =>
  el(
    "header",
    { className: "top" },
    back,
    el(
      "div",
      { className: "grow" },
      el("h1", { className: "headline" }, title),
      below && el("p", { className: "note" }, below),
    ),
    ...beside,
  );

export const backTo = (href: string, title = "Back") =>
  el("a", { className: "icon-button", href, title }, icon("arrow-left"));

/** To wherever the student came from. */
export const backButton = () =>
  el(
    "button",
    { className: "icon-button", title: "Back", onclick: () => history.back() },
    icon("arrow-left"),
  );
