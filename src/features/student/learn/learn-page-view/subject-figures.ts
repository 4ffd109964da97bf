import { subKey } from "#common/slugs.ts";
import { accuracyPct, sumOf } from "~/lib/practice/results.ts";
import { stored } from "~/lib/storage/stored.ts";
import { LearnModules } from "../../../../core/data/modules/biology.ts";
import { completedLessonIds } from "../../../../core/data/modules/completed-lessons.ts";

/** Every answer ever given in tests of this subject. */
export function practiceIn(name: string) {
  const scores = stored.testHistory.read().flatMap(({ subjects }) => subjects);
  const sum = sumOf(scores.filter((score) => score.name === name));
  return { total: sum.total, pct: accuracyPct(sum) };
}

/** How far the student is in the subject's lessons; where there are none, how well they answer. */
export function progressIn(name: string) {
  const lessons = LearnModules.getLessonSequence(name);
  const key = subKey(name);
  // A damaged record would read as if no lesson had ever been finished.
  const isDamaged = stored.playedLessons.isDamaged() || stored.playedLessonsOf(key).isDamaged();
  if (lessons.length === 0 || isDamaged) return practiceIn(name).pct;
  const done = new Set(completedLessonIds(key));
  return accuracyPct({ correct: lessons.filter((id) => done.has(id)).length, total: lessons.length });
}
