import { parseDay } from "#common/calendar-days.ts";
import { britishDate } from "#common/dates-and-numbers.ts";

/** Usual first days of the examinations, as month and day. */
const FIRST_DAYS = ["03-20", "05-15", "11-15"];

/** Returns the next date of each examination, the earliest first, with its label: ["Nov 2026", "2026-11-15"]. */
export function sittingsAfter(today: string) {
  const year = Number(today.slice(0, 4));
  const nextOf = (day: string) => (`${year}-${day}` > today ? `${year}-${day}` : `${year + 1}-${day}`);
  return FIRST_DAYS.map(nextOf)
    .sort()
    .map((date) => [monthOf(date), date] as const);
}

const monthOf = (date: string) => britishDate(parseDay(date), { month: "short", year: "numeric" });
