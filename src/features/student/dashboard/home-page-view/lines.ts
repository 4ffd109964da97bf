import { type Child, el, icon } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";

export const twoLines = (title: string, text: Child) =>
  el(
    "span",
    { className: "grow two-lines" },
    el("b", { className: "strong" }, title),
    el("span", { className: "note" }, text),
  );

/** A row with an icon. It is a link if it has an address. */
export function row(drawing: IconName, title: string, text: string, href?: string) {
  const parts = [icon(drawing, "quiet"), twoLines(title, text)];
  return href ? el("a", { href }, parts, icon("chevron-right", "quiet")) : el("div", {}, parts);
}
