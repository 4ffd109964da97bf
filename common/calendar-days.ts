import { britishDate } from "./dates-and-numbers.ts";

/** Calendar days as "YYYY-MM-DD" in the computer's own time zone; as texts they compare in calendar order. */

export const DAY_MS = 86_400_000;

/** Indexed by the weekday number. */
export const DAY_KEYS = ["sun", "mon", "tue", "wed", "thu", "fri", "sat"] as const;
export type DayKey = (typeof DAY_KEYS)[number];

export function localDayIso(moment = new Date()) {
  const month = String(moment.getMonth() + 1).padStart(2, "0");
  const day = String(moment.getDate()).padStart(2, "0");
  return `${String(moment.getFullYear()).padStart(4, "0")}-${month}-${day}`;
}

export const todayIso = () => localDayIso();

/** Local midnight of the day. */
export function parseDay(iso: string) {
  const [year = 0, month = 1, day = 1] = iso.split("-").map(Number);
  return new Date(year, month - 1, day);
}

/** "1 January 2027": in digits, day and month could be mixed up. */
export const dayInWords = (iso: string) =>
  britishDate(parseDay(iso), { day: "numeric", month: "long", year: "numeric" });

/** Counts calendar days, so that a change to daylight-saving time doesn't matter. */
export function addDays(iso: string, days: number) {
  const moment = parseDay(iso);
  moment.setDate(moment.getDate() + days);
  return localDayIso(moment);
}

export const dayKeyOf = (iso: string) => DAY_KEYS[parseDay(iso).getDay()] as DayKey;

/** Full periods of 24 hours since a moment; 0 if the moment is in the future because of a wrong clock. */
export const daysSince = (moment: string, now: number) =>
  Math.max(0, Math.floor((now - Date.parse(moment)) / DAY_MS));

/** Calendar days until the day: 0 on the day itself, negative afterwards. */
export const daysUntil = (iso: string, now: Date) =>
  // Both are read as UTC, whose days all have 24 hours.
  Math.floor((Date.parse(iso) - Date.parse(localDayIso(now))) / DAY_MS);
