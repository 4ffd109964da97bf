import { addressOf } from "../../../core/address.ts";
import { type Child, el } from "../../../core/element.ts";
import { backTo, pageHead } from "../../../shared/components/ui/page-head.ts";

/** Header of a page that is reached from the learn page, with a link back. */
export const pageTop = (title: Child, below: Child, ...beside: Child[]) =>
  pageHead(backTo(addressOf("learn"), "Back to Learn"), title, below, ...beside);

/** Shown instead of an empty list. */
export const emptyState = (title: string, text: string, ...actions: Child[]) =>
  el(
    "section",
    { className: "empty" },
    el("h2", { className: "title" }, title),
    el("p", { className: "reading quiet" }, text),
    ...actions,
  );
