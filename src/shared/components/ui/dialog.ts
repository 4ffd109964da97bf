import { type Child, el, icon } from "../../../core/element.ts";

/**
 * A box over the page with fields of its own: `showModal` opens it, `close` closes it. So do its × and a press beside
 * it. Escape doesn't, as that key is soon pressed and takes along what was typed.
 */
export function dialog(title: string, description: Child, ...content: Child[]) {
  const box: HTMLDialogElement = el(
    "dialog",
    {
      className: "dialog",
      ariaLabel: title,
      onkeydown(press) {
        if (press.key === "Escape") press.preventDefault();
      },
      onpointerdown(press) {
        if (press.target === box && isBeside(box, press)) box.close();
      },
    },
    el("h2", { className: "title" }, title),
    el("p", { className: "quiet" }, description),
    ...content,
    // Behind the fields, so that these come first for the keys.
    el("button", { className: "icon-button close", title: "Close", onclick: () => box.close() }, icon("x")),
  );
  document.body.append(box);
  return box;
}

/** The dimmed page belongs to the box, too. */
function isBeside(box: HTMLElement, { clientX, clientY }: PointerEvent) {
  const { left, right, top, bottom } = box.getBoundingClientRect();
  return clientX < left || clientX > right || clientY < top || clientY > bottom;
}
