import { localDayIso, parseDay } from "#common/calendar-days.ts";
import { dateText } from "#common/dates-and-numbers.ts";
import { testedDays, weekUpTo } from "../practice/history/activity-days.ts";
import type { TestResult } from "../practice/results.ts";

export interface StudyDay {
  day: string;
  /** First letter of the weekday. */
  letter: string;
  /** True if a test was finished on that day. */
  isStudied: boolean;
  isToday: boolean;
}

/** Returns the last seven days, today last. */
export function studyWeek(history: Pick<TestResult, "timestamp">[], now = new Date()): StudyDay[] {
  const studied = testedDays(history);
  const today = localDayIso(now);
  return weekUpTo(today).map((day) => ({
    day,
    letter: dateText(parseDay(day), { weekday: "narrow" }),
    isStudied: studied.has(day),
    isToday: day === today,
  }));
}
