import { localDayIso } from "#common/calendar-days.ts";
import { testedDays, weekUpTo } from "../practice/history/activity-days.ts";
import type { TestResult } from "../practice/results.ts";

export interface StudyDay {
  day: string;
  /** The weekday in one letter. */
  letter: string;
  /** A test was finished. */
  isStudied: boolean;
  isToday: boolean;
}

/** The last seven days, today last. */
export function studyWeek(history: Pick<TestResult, "timestamp">[], now = new Date()): StudyDay[] {
  const studied = testedDays(history);
  const today = localDayIso(now);
  return weekUpTo(today).map(({ day, letter }) => ({
    day,
    letter,
    isStudied: studied.has(day),
    isToday: day === today,
  }));
}
