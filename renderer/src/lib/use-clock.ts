import { useMemo, useSyncExternalStore } from "react";
import { noonOf, todayIso } from "#common/calendar-days.ts";

/**
 * What `read` makes of the present moment, asked again every minute and when the student comes back to the
 * window: a laptop that slept shows no yesterday. It must answer a plain value, such as a text.
 */
export const useClock = <Value extends string | number | boolean>(read: () => Value) =>
  useSyncExternalStore(onPassingTime, read);

/** Today, the same date until the next day begins. */
export function useToday() {
  const day = useClock(todayIso);
  return useMemo(() => noonOf(day), [day]);
}

const MINUTE_MS = 60_000;

function onPassingTime(changed: () => void) {
  const timer = setInterval(changed, MINUTE_MS);
  window.addEventListener("focus", changed);
  return () => {
    clearInterval(timer);
    window.removeEventListener("focus", changed);
  };
}
