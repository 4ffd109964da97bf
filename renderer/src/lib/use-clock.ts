import { useMemo, useSyncExternalStore } from "react";
import { parseDay, todayIso } from "#common/calendar-days.ts";

/**
 * Returns `read()`, and calls it again every minute and when the window gets the focus, for example after the
 * computer has slept. The result must be a primitive value.
 */
export const useClock = <Value extends string | number | boolean>(read: () => Value) =>
  useSyncExternalStore(onPassingTime, read);

/** Today's date; renders again when the day changes. */
export function useToday() {
  const day = useClock(todayIso);
  return useMemo(() => parseDay(day), [day]);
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
