import { exactOutcomeOf } from "~/lib/practice/sitting/calculator.ts";
import { el, fill, icon } from "../../../../core/element.ts";

/** In rows of four. "+" and "=" are two rows high. */
const KEYS = ["C", "÷", "×", "−", "7", "8", "9", "+", "4", "5", "6", "1", "2", "3", "=", "0", "."];

/** Returns the calculator and the button that opens it. Closing it keeps the display. */
export function calculator() {
  let expression = "";
  const screen = el("output", { className: "figure" }, "0");
  const toggle = el(
    "button",
    { className: "action compact", ariaExpanded: "false", onclick: () => open(panel.hidden === true) },
    icon("calculator"),
    "Calculator",
  );
  const close = { className: "icon-button", ariaLabel: "Close calculator", onclick: () => open(false) };
  const panel = el(
    "section",
    { className: "calculator", ariaLabel: "Calculator", hidden: true },
    el(
      "div",
      { className: "line" },
      el("h2", { className: "label grow" }, "Calculator"),
      el("button", close, icon("x")),
    ),
    screen,
    el(
      "div",
      { className: "keys" },
      KEYS.map((key) => el("button", { className: "action", name: key, onclick: () => press(key) }, key)),
    ),
  );
  return [toggle, panel];

  function open(isOpen: boolean) {
    panel.hidden = !isOpen;
    toggle.ariaExpanded = String(isOpen);
    if (!isOpen) toggle.focus();
  }

  function press(key: string) {
    if (key === "C") expression = "";
    else if (key === "=") expression = exactOutcomeOf(expression);
    else expression += key;
    fill(screen, expression || "0");
  }
}
