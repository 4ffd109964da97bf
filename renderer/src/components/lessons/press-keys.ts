import { flushSync } from "react-dom";

/** Returns key handlers for `usePageKeys`: each digit chooses an option. Options after the ninth have no key. */
export const digitKeys = (count: number, choose: (at: number) => void) =>
  Object.fromEntries(Array.from({ length: Math.min(count, 9) }, (_, at) => [at + 1, () => choose(at)]));

/**
 * Presses a button that disappears as a result. Then moves the keyboard focus to the button that takes its position,
 * or to the activity's main button if no option is left.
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
