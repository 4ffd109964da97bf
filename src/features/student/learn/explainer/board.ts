import { boardAt, type Explainer } from "~/lib/explainer/beats.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { el, icon } from "../../../../core/element.ts";

type BoardItem = ReturnType<typeof boardAt>[number];

/** Returns everything written since the board was last cleared, or the explainer's title if it is empty. */
export function boardItems({ subject, title, beats }: Explainer, at: number) {
  const items = boardAt(beats, at);
  if (items.length > 0) return items.map(boardItem);
  return el(
    "div",
    { className: "item text" },
    el("p", { className: "label quiet" }, subject.toUpperCase()),
    el("h1", { className: `headline ${titleFace(title)}` }, title),
  );
}

function boardItem({ type, value, emphasis }: BoardItem) {
  const kind = ["equation", "bullet", "callout", "image"].includes(type) ? type : "text";
  const sign = { bullet: el("i", { className: "dot" }), callout: "⚡ ", image: icon("image") }[kind];
  return el("p", { className: `item ${kind} ${emphasis ? "large" : ""}` }, sign, el("span", {}, value));
}
