/** For `onkeydown` of a button that takes another one's place: a key held a moment too long doesn't press both. */
export function pressOnce(event: KeyboardEvent) {
  if (event.repeat) event.preventDefault();
}
