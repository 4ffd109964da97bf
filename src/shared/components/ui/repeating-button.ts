import { el } from "../../../core/element.ts";

const FIRST_PAUSE_MS = 400;
const REPEAT_MS = 60;

/** A button that repeats its action while it is held. */
export function repeatingButton(label: string, act: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let hasRepeated = false;

  function begin({ button }: PointerEvent) {
    stop();
    hasRepeated = false;
    if (button === 0) timer = setTimeout(repeat, FIRST_PAUSE_MS);
  }
  function repeat() {
    if (!element.isConnected) return;
    hasRepeated = true;
    act();
    timer = setTimeout(repeat, REPEAT_MS);
  }
  function stop() {
    clearTimeout(timer);
  }
  const element = el(
    "button",
    {
      className: "action primary",
      onpointerdown: begin,
      onpointerup: stop,
      onpointerleave: stop,
      onpointercancel: stop,
      onclick({ detail }) {
        // Releasing the button after a repetition also causes a click. A click by keyboard has the detail 0.
        if (!hasRepeated || detail === 0) act();
        hasRepeated = false;
      },
    },
    label,
  );
  return element;
}
