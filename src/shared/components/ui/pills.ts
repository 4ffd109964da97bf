import { el } from "../../../core/element.ts";

/** A group of buttons, one of which can be selected. */
export function pills(label: string, choices: string[], marked = "", onChoose = (_choice: string) => {}) {
  let chosen = marked;
  const buttons = choices.map((choice) =>
    el("button", { type: "button", className: "chip", onclick: () => selectPill(choice) }, choice),
  );
  function mark(choice: string) {
    chosen = choice;
    for (const button of buttons) button.ariaPressed = String(button.textContent === choice);
  }
  function selectPill(choice: string) {
    mark(choice);
    onChoose(choice);
  }
  mark(marked);
  return {
    element: el(
      "div",
      { className: "pills", role: "group", ariaLabel: label },
      el("p", { className: "label" }, label),
      buttons,
    ),
    chosen: () => chosen,
    mark,
  };
}
