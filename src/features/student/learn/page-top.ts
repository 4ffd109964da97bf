import { addressOf } from "../../../core/address.ts";
import { type Child, el, icon } from "../../../core/element.ts";

/** Headline and figures of a page that the learn hub leads to, and the way back there. */
export const pageTop = (title: Child, below: Child, ...beside: Child[]) =>
  el(
    "header",
    { className: "top" },
    el(
      "a",
      { className: "icon-button", href: addressOf("learn"), title: "Back to Learn" },
      icon("arrow-left"),
    ),
    el(
      "div",
      { className: "grow" },
      el("h1", { className: "headline" }, title),
      el("p", { className: "note" }, below),
    ),
    ...beside,
  );

/** In place of a list that has nothing to show yet. */
export const emptyState = (title: string, text: string, ...actions: Child[]) =>
  el(
    "section",
    { className: "empty" },
    el("h2", { className: "title" }, title),
    el("p", { className: "reading quiet" }, text),
    ...actions,
  );
