import { flushSync } from "react-dom";

/** For `usePageKeys`: the digit of each choice makes it, as long as a single key names it. */
export const digitKeys = (count: number, choose: (at: number) => void) =>
  Object.fromEntries(Array.from({ length: Math.min(count, 9) }, (_, at) => [at + 1, () => choose(at)]));

/**
 * For a press that takes its button away: whoever uses the keyboard goes on with the one in its place, or with
 * the activity's own button when there is nothing left to choose.
 */
export function pressAway(button: HTMLElement, press: () => void) {
  const list = button.closest("ul, ol");
  const place = buttonsIn(list).indexOf(button);
  flushSync(press);
  const left = list?.isConnected ? buttonsIn(list) : [];
  const next = left[place] ?? left.at(-1) ?? document.querySelector<HTMLElement>(".activity-button:enabled");
  next?.focus();
}

const buttonsIn = (list: Element | null) => [
  ...(list?.querySelectorAll<HTMLElement>("button:enabled") ?? []),
];
