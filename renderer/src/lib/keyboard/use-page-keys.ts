import { createContext, useContext, useEffect, useEffectEvent, useRef } from "react";
import { isTyping } from "./is-typing.ts";

/** Named as the browser does, letters in lower case: `n`, `?`, `ArrowRight`, `Ctrl+Enter` (on a Mac Cmd), `Alt+ArrowLeft`. */
type Keys = Record<string, ((press: KeyboardEvent) => void) | false | undefined>;

interface PageKeyOptions {
  /** A key that is held down acts again and again, as for moving on; otherwise once. */
  repeats?: boolean;
  /** For keys that write nothing, such as Escape. */
  whileTyping?: boolean;
}

/** The id of the dialog or sheet that a component stands in; nothing on the page itself. */
export const LayerContext = createContext<string | null>(null);

/**
 * Keys that work wherever the focus is on the page, or on the layer that the component stands in. They rest while
 * the student types, while anything lies over it, and for presses that something else has handled.
 */
export function usePageKeys(keys: Keys, { repeats = false, whileTyping = false }: PageKeyOptions = {}) {
  const layer = useContext(LayerContext);
  const clicked = useRef<EventTarget | null>(null);

  const onKey = useEffectEvent((press: KeyboardEvent) => {
    if (press.key === "Tab") clicked.current = null;
    const act = keys[nameOf(press)];
    if (!act || press.defaultPrevented || isOutOfReach(press, layer)) return;
    if (isTyping(press) ? !whileTyping : isForControl(press, clicked.current)) return;
    press.preventDefault();
    if (repeats || !press.repeat) act(press);
  });

  useEffect(() => {
    const onKeyDown = (press: KeyboardEvent) => onKey(press);
    const onPointerDown = ({ target }: PointerEvent) => {
      clicked.current = target;
    };
    window.addEventListener("keydown", onKeyDown);
    window.addEventListener("pointerdown", onPointerDown, true);
    return () => {
      window.removeEventListener("keydown", onKeyDown);
      window.removeEventListener("pointerdown", onPointerDown, true);
    };
  }, []);
}

const nameOf = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  (ctrlKey || metaKey ? "Ctrl+" : "") + (altKey ? "Alt+" : "") + (key.length === 1 ? key.toLowerCase() : key);

/** Nothing lies over the page. */
export const isPageFree = () => document.querySelector(OPEN_LAYER) === null;

/** Whether something lies on top, which has the keys also when the focus fell to the page, or stands beside it. */
function isOutOfReach({ target }: KeyboardEvent, layer: string | null) {
  const onTop = [...document.querySelectorAll(OPEN_LAYER)].at(-1);
  const dialog = target instanceof HTMLElement ? target.closest("[role=dialog]") : null;
  return (onTop?.id ?? null) !== layer || (dialog !== null && dialog.id !== layer);
}

/** The keys that press a control. One that was clicked keeps the focus, but not these keys. */
function isForControl(press: KeyboardEvent, clicked: EventTarget | null) {
  const { target } = press;
  if (!(target instanceof HTMLElement)) return false;
  const itsKeys = target.matches("[type=radio]") ? /^( |Arrow.+)$/ : /^( |Enter)$/;
  return itsKeys.test(nameOf(press)) && target.matches(PRESSED) && !target.contains(clicked as Node | null);
}

const OPEN_LAYER = "[data-state=open]:is([role=dialog], [role=menu], [role=listbox])";
const PRESSED = "a, button, summary, input, [role=button]";
