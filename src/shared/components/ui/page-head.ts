import { type Child, el, icon } from "../../../core/element.ts";

/** A page's header: the way back, the title with a line below, and elements beside it. */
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

/** Returns to the previous page in the history. */
export const backButton = () =>
  el(
    "button",
    { className: "icon-button", title: "Back", onclick: () => history.back() },
    icon("arrow-left"),
  );
