/** Delay after which closing dialogs have restored the focus, and new fields have taken it. */
const DELAY_MS = 50;

/**
 * Moves the focus to the heading of a new screen if nothing else there has it. When the pressed button disappears, keyboard
 * and screen-reader users would otherwise lose their place.
 */
export function keepFocusOnScreen() {
  let heading = currentHeading();
  let pause: ReturnType<typeof setTimeout> | undefined;
  const observer = new MutationObserver(() => {
    const isFirst = !heading;
    const before = heading;
    heading = currentHeading() ?? heading;
    if (isFirst || heading === before) return;
    clearTimeout(pause);
    pause = setTimeout(focusScreen, DELAY_MS);
  });
  observer.observe(document.body, { childList: true, subtree: true });
  return () => {
    clearTimeout(pause);
    observer.disconnect();
  };
}

/** The heading of the current question in a test, or else of the page. */
const currentHeading = () =>
  document.querySelector<HTMLElement>("main [aria-label=Question] h2") ??
  document.querySelector<HTMLElement>("main :is(h1, h2)");

/** Moves the focus from a button that is about to disappear to the part of the screen around it. */
export function focusAround(button: HTMLElement) {
  const part = button.closest<HTMLElement>("section, fieldset, footer");
  // The student may have moved on while a request was running.
  if (!part || document.activeElement !== button) return;
  part.tabIndex = -1;
  part.focus({ preventScroll: true });
}

/** Focuses an element if the pressed control has disappeared and taken the focus with it. */
export const focusIfLost = (element: HTMLElement | null) =>
  setTimeout(() => {
    if (document.activeElement === document.body) element?.focus({ preventScroll: true });
  }, DELAY_MS);

/** Focuses the heading if the pressed control has disappeared from a screen that keeps its heading, such as a step. */
export const focusNextStep = () => setTimeout(focusScreen, DELAY_MS);

/** Focuses the heading, unless something on the new screen has the focus already. */
export function focusScreen() {
  const heading = currentHeading();
  if (!heading || document.activeElement !== document.body) return;
  heading.tabIndex = -1;
  heading.focus({ preventScroll: true });
}
