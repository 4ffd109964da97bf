import { addDays, localDayIso, parseDay, todayIso } from "#common/calendar-days.ts";
import { bridge } from "~/lib/bridge.ts";
import type { TestResult } from "../results.ts";

/** Local dates on which the student studied. */
export type ActiveDays = ReadonlySet<string>;

export interface HeatmapCell {
  day: string;
  active: boolean;
  today: boolean;
  future: boolean;
}

const WEEK = [0, 1, 2, 3, 4, 5, 6];

/** Returns the days with an answer in the learning log or a finished test. Works without the log, too. */
export async function loadActiveDays(history: Pick<TestResult, "timestamp">[]): Promise<ActiveDays> {
  const answered = await Promise.resolve(bridge()?.query?.getActivityDates()).catch(() => []);
  return new Set([...(answered ?? []), ...testedDays(history)]);
}

export const testedDays = (history: Pick<TestResult, "timestamp">[]) =>
  new Set(
    history
      .map(({ timestamp }) => new Date(timestamp))
      .filter((time) => !Number.isNaN(time.getTime()))
      .map(localDayIso),
  );

/** Returns the last seven days, today last. */
export const weekUpTo = (today: string) =>
  [-6, -5, -4, -3, -2, -1, 0].map((offset) => addDays(today, offset));

/** Returns whole weeks from Sunday to Saturday, the current one last. */
export function heatmapWeeks(days: ActiveDays, weeks = 26, today = todayIso()): HeatmapCell[][] {
  const thisSunday = addDays(today, -parseDay(today).getDay());
  return Array.from({ length: weeks }, (_, week) =>
    WEEK.map((weekday) => {
      const day = addDays(thisSunday, 7 * (week - weeks + 1) + weekday);
      return { day, active: days.has(day), today: day === today, future: day > today };
    }),
  );
}

/** Days in a row, counted up to today. A streak that ended yesterday still counts. */
export const currentStreak = (days: ActiveDays, today = todayIso()) =>
  runFrom(days.has(today) ? today : addDays(today, -1), days, -1);

export function bestStreak(days: ActiveDays) {
  const firstDays = [...days].filter((day) => !days.has(addDays(day, -1)));
  return Math.max(0, ...firstDays.map((day) => runFrom(day, days, 1)));
}

function runFrom(day: string, days: ActiveDays, step: 1 | -1) {
  let length = 0;
  while (days.has(addDays(day, step * length))) length++;
  return length;
}
