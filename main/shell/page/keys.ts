import type { PageMessage, PageSettings } from "../wire.ts";

/** Browser shortcuts that are blocked, as they open windows, tools and dialogs. Zooming still works. */
const BROWSER_KEYS = new Set([
  ..."tnluhjdsofrpwg".split("").map((key) => `mod+${key}`),
  ..."nijcmtbopwdrg".split("").map((key) => `mod+shift+${key}`),
  "mod+shift+delete",
  "mod+f4",
  "mod+f5",
  "alt+d",
  "alt+e",
  "alt+f",
  "alt+home",
  "alt+arrowleft",
  "alt+arrowright",
  "shift+escape",
  "f1",
  "f3",
  "f5",
  "f6",
  "f7",
  "f10",
  "f11",
  "f12",
]);

/** Reports the application's shortcuts before the page sees them, and blocks the browser's. */
export function takeKeys(post: (message: PageMessage) => void, { ownKeys, isMac }: PageSettings) {
  const onKey = (event: KeyboardEvent) => {
    const { key, ctrlKey: ctrl, metaKey: meta, altKey: alt, shiftKey: shift } = event;
    const isModified = isMac ? meta : ctrl;
    const name = key.toLowerCase();
    if (isModified && !alt && ownKeys.includes(`mod+${name}`)) {
      event.preventDefault();
      event.stopImmediatePropagation();
      post({ kind: "key", key: { key, ctrl, meta, alt, shift } });
      return;
    }
    const pressed = [isModified && "mod", alt && "alt", shift && "shift", name].filter(Boolean).join("+");
    if (BROWSER_KEYS.has(pressed)) event.preventDefault();
  };
  addEventListener("keydown", onKey, { capture: true });

  const isHistoryButton = ({ button }: MouseEvent) => button > 2;
  for (const type of ["mousedown", "mouseup"] as const) {
    const onMouse = (event: MouseEvent) => isHistoryButton(event) && event.preventDefault();
    addEventListener(type, onMouse, { capture: true });
  }
}
