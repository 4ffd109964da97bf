import { localDayIso } from "#common/calendar-days.ts";
import { weekdayAndDay } from "~/lib/plan/plan-view.ts";

/** Returns the days from Monday to Sunday, `weeks` weeks after the current one, in local time. */
export function weekAfter(weeks: number, now = new Date()) {
  const monday = now.getDate() - ((now.getDay() + 6) % 7) + 7 * weeks;
  return Array.from({ length: 7 }, (_, place) => {
    const moment = new Date(now);
    moment.setDate(monday + place);
    const label = weekdayAndDay(moment);
    return {
      key: localDayIso(moment),
      label,
      short: label.slice(0, 2).toUpperCase(),
      date: moment.getDate(),
    };
  });
}
