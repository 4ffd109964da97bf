import { addressOf } from "../../../core/address.ts";
import { type Child, el } from "../../../core/element.ts";
import { backTo, pageHead } from "../../../shared/components/ui/page-head.ts";

/** Headline and figures of a page that the learn hub leads to, and the way back there. */
export const pageTop = (title: Child, below: Child, ...beside: Child[]) =>
  pageHead(backTo(addressOf("learn"), "Back to Learn"), title, below, ...beside);

/** In place of a list that has nothing to show yet. */
export const emptyState = (title: string, text: string, ...actions: Child[]) =>
  el(
    "section",
    { className: "empty" },
    el("h2", { className: "title" }, title),
    el("p", { className: "reading quiet" }, text),
    ...actions,
  );
