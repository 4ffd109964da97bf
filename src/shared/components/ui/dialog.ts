import { type Child, el, icon } from "../../../core/element.ts";

/**
 * A modal dialog with form fields. Its close button or a click outside closes it. Escape doesn't, because it is
 * easily pressed by mistake and the student's input would be lost.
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
    // Placed last, so that Tab reaches the fields first.
    el("button", { className: "icon-button close", title: "Close", onclick: () => box.close() }, icon("x")),
  );
  document.body.append(box);
  return box;
}

/** A click on the backdrop has the dialog as its target too, so only the position tells them apart. */
function isBeside(box: HTMLElement, { clientX, clientY }: PointerEvent) {
  const { left, right, top, bottom } = box.getBoundingClientRect();
  return clientX < left || clientX > right || clientY < top || clientY > bottom;
}
