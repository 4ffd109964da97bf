import { el, fill } from "../../../core/element.ts";

/** A button says that its work is going on, and can't be pressed. Answers what gives it back. */
export function setBusy(button: HTMLButtonElement, words: string) {
  const label = [...button.childNodes];
  button.disabled = true;
  fill(button, el("i", { className: "spinner" }), words);
  return () => {
    button.disabled = false;
    fill(button, label);
  };
}
