import { createContext, useContext, useEffect, useEffectEvent, useRef } from "react";
import { isChoosing, isTyping } from "./is-typing.ts";

/** Handlers by key name, as in `KeyboardEvent.key`, letters in lower case: `n`, `?`, `Ctrl+Enter` (Cmd on a Mac). */
type Keys = Record<string, ((press: KeyboardEvent) => void) | false | undefined>;

interface PageKeyOptions {
  /** Calls the handler repeatedly while the key is held. */
  repeats?: boolean;
  /** Also handles keys in text fields, for keys that don't insert text, such as Escape. */
  whileTyping?: boolean;
}

/** The id of the dialog or sheet around a component; null on the page itself. */
export const LayerContext = createContext<string | null>(null);

/**
 * Keyboard shortcuts that work wherever the focus is in the page or dialog. They are ignored while the student types, while
 * another dialog is open, and if something else has handled the key.
 */
export function usePageKeys(keys: Keys, { repeats = false, whileTyping = false }: PageKeyOptions = {}) {
  const layer = useContext(LayerContext);
  const clicked = useRef<EventTarget | null>(null);

  const onKey = useEffectEvent((press: KeyboardEvent) => {
    if (press.key === "Tab") clicked.current = null;
    const act = keys[nameOf(press)];
    if (!act || press.defaultPrevented || isChoosing(press) || isOutOfReach(press, layer)) return;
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

/** Returns true if another dialog is on top, which gets the keys even if the focus is outside it. */
function isOutOfReach({ target }: KeyboardEvent, layer: string | null) {
  const onTop = [...document.querySelectorAll(OPEN_LAYER)].at(-1);
  const dialog = target instanceof HTMLElement ? target.closest("[role=dialog]") : null;
  return (onTop?.id ?? null) !== layer || (dialog !== null && dialog.id !== layer);
}

/** Returns true if the key activates the focused control. Controls that were focused by a click don't count. */
function isForControl(press: KeyboardEvent, clicked: EventTarget | null) {
  const { target } = press;
  if (!(target instanceof HTMLElement)) return false;
  const itsKeys = target.matches("[type=radio]") ? /^( |Arrow.+)$/ : /^( |Enter)$/;
  return itsKeys.test(nameOf(press)) && target.matches(PRESSED) && !target.contains(clicked as Node | null);
}

const OPEN_LAYER = "[data-state=open]:is([role=dialog], [role=menu], [role=listbox])";
const PRESSED = "a, button, summary, input, [role=button]";
