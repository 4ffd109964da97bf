import { isRecord } from "#common/is-record.ts";
import { isTyping } from "~/lib/keyboard/is-typing.ts";
import { isWithin, numberAskedIn, textOf } from "~/lib/lessons/activity-answers.ts";
import { el, icon } from "../../../../../core/element.ts";
import {
  type Component,
  completeUnanswered,
  fadeIn,
  feedback,
  feedbackArea,
  title,
  verdictIcon,
  withResponseTime,
} from "./_lc-util.ts";
import { typedValue } from "./typed-value.ts";

const ALGEBRA_EXTRAS = ["√", "π", "²", "×", "÷"];
const NUMBER_KEYS = ["7", "8", "9", "4", "5", "6", "1", "2", "3", ".", "0", "Backspace"];
const MAX_DIGITS = 10;

/** A question whose answer is a number, entered with the keypad or the keyboard. */
export const NumericInputItem: Component = (content, onDone) => {
  const done = withResponseTime(onDone);
  const asked = numberAskedIn(content);
  const unit = asked.unit && ` ${asked.unit}`;
  const listening = new AbortController();
  let typed = "";

  const text = el("span", { className: "figure quiet" }, "0");
  const display = el("p", { className: "display", role: "status" }, text, unit);
  const check = el("button", { className: "action primary wide", disabled: true, onclick: submit }, "Check");
  const keypad = el("div", { className: "keypad" }, NUMBER_KEYS.map(key), check);
  const verdict = feedbackArea();
  if (isRecord(content.accepted) && textOf(content.accepted.value) !== "")
    window.addEventListener("keydown", onKeyDown, { signal: listening.signal });
  else {
    keypad.hidden = true;
    completeUnanswered(done);
  }
  return fadeIn(
    el(
      "div",
      {},
      title(textOf(content.stem)),
      display,
      content.keypad === "algebra" && el("div", { className: "keypad extras" }, ALGEBRA_EXTRAS.map(key)),
      keypad,
      verdict,
    ),
  );

  function key(sign: string) {
    const isBackspace = sign === "Backspace";
    return el(
      "button",
      {
        className: "action",
        ariaLabel: isBackspace ? sign : null,
        onclick: () => type(sign),
        // Keeps the focus off the keypad. Otherwise Enter would press its last key again.
        onmousedown: (press) => press.preventDefault(),
      },
      isBackspace ? icon("delete") : sign,
    );
  }

  function onKeyDown(press: KeyboardEvent) {
    const { key, target } = press;
    if (press.defaultPrevented || press.ctrlKey || press.metaKey || press.altKey || isTyping(press)) return;
    if (key === "Enter") {
      if (press.repeat || (target instanceof Element && target.closest("a, button"))) return;
      // Otherwise the same key press would also activate the button that is focused next.
      press.preventDefault();
      submit();
    } else if (NUMBER_KEYS.includes(key)) type(key);
  }

  function type(sign: string) {
    if (listening.signal.aborted) return;
    if (sign === "Backspace") typed = typed.slice(0, -1);
    else if (typed.length < MAX_DIGITS && !(sign === "." && typed.includes("."))) typed += sign;
    text.textContent = typed || "0";
    text.classList.toggle("quiet", typed === "");
    check.disabled = typed === "";
  }

  function submit() {
    const value = typedValue(typed);
    if (value === undefined || listening.signal.aborted) return;
    listening.abort();
    const correct = isWithin(value, asked);
    display.classList.add(correct ? "right" : "wrong");
    keypad.hidden = true;
    const range = asked.tolerance > 0 ? ` (±${asked.tolerance})` : "";
    const sentence = correct ? "Correct!" : `The answer is ${asked.target}${unit}${range}.`;
    verdict.append(
      feedback({ tone: correct ? "right" : "wrong", drawing: verdictIcon(correct) }, [sentence]),
    );
    done({ correct });
  }
};
