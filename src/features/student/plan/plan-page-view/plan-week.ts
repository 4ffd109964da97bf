import { weekdayAndDay } from "~/lib/plan/plan-view.ts";

/** This page tells days apart in UTC, also those that it writes into tasks. */
export const utcDay = (moment = new Date()) => moment.toISOString().slice(0, 10);

/** Monday to Sunday on the student's own calendar, so many weeks after the one of `now`. */
export function weekAfter(weeks: number, now = new Date()) {
  const monday = now.getDate() - ((now.getDay() + 6) % 7) + 7 * weeks;
  return Array.from({ length: 7 }, (_, place) => {
    const moment = new Date(now);
    moment.setDate(monday + place);
    const label = weekdayAndDay(moment);
    return { key: utcDay(moment), label, short: label.slice(0, 2).toUpperCase(), date: moment.getDate() };
  });
}
