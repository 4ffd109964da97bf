/** Until then a dialog that closes has given the focus back, and a new field has taken it. */
const PATIENCE_MS = 50;

/**
 * A new screen takes the pressed button away, and with it the place of whoever uses the keyboard or has the
 * screen read to them. Where nothing else on the new screen has the focus, its heading gets it.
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
    pause = setTimeout(focusScreen, PATIENCE_MS);
  });
  observer.observe(document.body, { childList: true, subtree: true });
  return () => {
    clearTimeout(pause);
    observer.disconnect();
  };
}

/** Of the question in a test, which changes under a title that stays; otherwise the screen's own. */
const currentHeading = () =>
  document.querySelector<HTMLElement>("main [aria-label=Question] h2") ??
  document.querySelector<HTMLElement>("main :is(h1, h2)");

/** Leads to the heading of a new screen, unless something on it has taken the focus already. */
export function focusScreen() {
  const heading = currentHeading();
  if (!heading || document.activeElement !== document.body) return;
  heading.tabIndex = -1;
  heading.focus({ preventScroll: true });
}
