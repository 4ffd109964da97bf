/**
 * For `onkeydown` of what takes a pressed button's place: a key held a moment too long doesn't press both. It answers
 * nothing, as a handler that answers false takes every key away.
 */
export function pressOnce(event: KeyboardEvent) {
  if (event.repeat) event.preventDefault();
}
