import { el } from "../../../core/element.ts";

const SHOWN_MS = 4000;

const box = el("div", { className: "toast", role: "status", hidden: true });
let hiding: ReturnType<typeof setTimeout> | undefined;

/** Shows a message for a few seconds. It replaces the previous one. */
export function toast(message: string) {
  document.body.append(box);
  box.textContent = message;
  box.hidden = false;
  clearTimeout(hiding);
  hiding = setTimeout(() => {
    box.hidden = true;
  }, SHOWN_MS);
}
