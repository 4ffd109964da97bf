import { el, fill } from "../../../core/element.ts";

/** Disables a button and shows a spinner with this text. Returns a function that restores the button. */
export function setBusy(button: HTMLButtonElement, words: string) {
  const label = [...button.childNodes];
  button.disabled = true;
  fill(button, el("i", { className: "spinner" }), words);
  return () => {
    button.disabled = false;
    fill(button, label);
  };
}
