import { daysUntil, localDayIso } from "#common/calendar-days.ts";
import { migrateLegacyTracks, nearestTrack } from "../account/exam-tracks.ts";
import { readUserStats } from "../account/user-stats.ts";
import { stored } from "../storage/stored.ts";

export interface ExamInfo {
  name: string;
  date: string;
  /** Negative once the exam has passed. */
  days: number;
}

/** Returns the nearest exam for which the student has recorded a date. */
export function getExamInfo(now = new Date(), stats = readUserStats()): ExamInfo | null {
  const track = nearestTrack(migrateLegacyTracks(stats), localDayIso(now));
  const [firstExam] = Array.isArray(stats.exams) ? stats.exams : [];
  const date = track?.examDate || stats.examDate || stored.olderExamDate.read();
  const name = track?.examType || firstExam || stored.olderExamName.read();
  return date && name ? { name, date, days: daysUntil(date, now) } : null;
}
