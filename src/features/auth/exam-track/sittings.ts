import { parseDay } from "#common/calendar-days.ts";
import { dateText } from "#common/dates-and-numbers.ts";

/** The days on which examinations usually begin. */
const FIRST_DAYS = ["03-20", "05-15", "11-15"];

/** The next sitting of each, soonest first, under its month: "Nov 2026" and "2026-11-15". */
export function sittingsAfter(today: string) {
  const year = Number(today.slice(0, 4));
  const nextOf = (day: string) => (`${year}-${day}` > today ? `${year}-${day}` : `${year + 1}-${day}`);
  return FIRST_DAYS.map(nextOf)
    .sort()
    .map((date) => [monthOf(date), date] as const);
}

const monthOf = (date: string) => dateText(parseDay(date), { month: "short", year: "numeric" });
