import { subKey } from "#common/slugs.ts";
import { getSubjectHistoryStats } from "~/lib/practice/history/statistics.ts";
import { accuracyPct } from "~/lib/practice/results.ts";
import { stored } from "~/lib/storage/stored.ts";
import { LearnModules } from "../../../../core/data/modules/biology.ts";
import { completedLessonIds } from "../../../../core/data/modules/completed-lessons.ts";

/** Returns the number and accuracy of all answers in tests of this subject. */
export function practiceIn(name: string) {
  const counts = getSubjectHistoryStats()[name];
  return { total: counts?.answered ?? 0, pct: accuracyPct(counts) };
}

/** Returns the percentage of completed lessons, or the accuracy in tests if the subject has no lessons. */
export function progressIn(name: string) {
  const lessons = LearnModules.getLessonSequence(name);
  const key = subKey(name);
  // A damaged list is read as empty and would show 0%.
  const isDamaged = stored.playedLessons.isDamaged() || stored.playedLessonsOf(key).isDamaged();
  if (lessons.length === 0 || isDamaged) return practiceIn(name).pct;
  const done = new Set(completedLessonIds(key));
  return accuracyPct({ correct: lessons.filter((id) => done.has(id)).length, total: lessons.length });
}
