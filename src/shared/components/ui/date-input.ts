import { el } from "../../../core/element.ts";

/**
 * A date field that starts with the day. The browser chooses the order before the field is in the document, so the
 * field needs its own `lang`. `max` limits the year to four digits.
 */
export const dateInput = (oninput = () => {}) =>
  el("input", {
    lang: document.documentElement.lang,
    type: "date",
    className: "input",
    max: "9999-12-31",
    oninput,
  });
