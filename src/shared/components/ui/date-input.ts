import { el } from "../../../core/element.ts";

/**
 * A day, written day first: the browser's own order is mostly the American one. The field chooses its order before it
 * stands in the page, so the page's language must be said here again. The last day keeps the year at four digits.
 */
export const dateInput = (oninput = () => {}) =>
  el("input", {
    lang: document.documentElement.lang,
    type: "date",
    className: "input",
    max: "9999-12-31",
    oninput,
  });
