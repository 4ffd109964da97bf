import { addDays, localDayIso, parseDay } from "../../../../common/calendar-days.ts";
import { testedDays } from "../tests/activity-days.ts";
import type { TestResult } from "../tests/results.ts";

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
  return [-6, -5, -4, -3, -2, -1, 0].map((offset) => {
    const day = addDays(today, offset);
    const letter = parseDay(day).toLocaleDateString([], { weekday: "narrow" });
    return { day, letter, isStudied: studied.has(day), isToday: offset === 0 };
  });
}
