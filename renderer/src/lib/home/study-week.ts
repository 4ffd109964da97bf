import { localDayIso, parseDay } from "#common/calendar-days.ts";
import { dateText } from "#common/dates-and-numbers.ts";
import { activeDays, weekUpTo } from "../practice/history/activity-days.ts";
import type { TestResult } from "../practice/results.ts";

export interface StudyDay {
  day: string;
  /** First letter of the weekday. */
  letter: string;
  isStudied: boolean;
  isToday: boolean;
}

/** Returns the last seven days, today last. */
export function studyWeek(history: Pick<TestResult, "timestamp">[], now = new Date()): StudyDay[] {
  const studied = activeDays(history);
  const today = localDayIso(now);
  return weekUpTo(today).map((day) => ({
    day,
    letter: dateText(parseDay(day), { weekday: "narrow" }),
    isStudied: studied.has(day),
    isToday: day === today,
  }));
}
