import { subKey } from "#common/slugs.ts";
import { accuracyPct, sumOf } from "~/lib/practice/results.ts";
import { stored } from "~/lib/stored.ts";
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
  const records = [stored.playedLessons.key, stored.playedLessonsOf(key).key];
  if (lessons.length === 0 || records.some(isDamaged)) return practiceIn(name).pct;
  const done = new Set(completedLessonIds(key));
  return accuracyPct({ correct: lessons.filter((id) => done.has(id)).length, total: lessons.length });
}

/** Such a record would read as if no lesson had ever been finished. */
function isDamaged(key: string) {
  try {
    JSON.parse(localStorage.getItem(key) ?? "[]");
    return false;
  } catch {
    return true;
  }
}
