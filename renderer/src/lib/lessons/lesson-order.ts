import type { LessonGroup } from "../subjects/synced-content.ts";

/* What comes next among a subject's lessons. */

export const lessonsIn = (groups: LessonGroup[]) => groups.flatMap(({ lessons }) => lessons);

/** What the student has begun comes before what is new, wherever it stands. */
export function upNextIn(groups: LessonGroup[], completed: Set<string>, begun: Record<string, unknown>) {
  const open = lessonsIn(groups).filter(({ id }) => !completed.has(id));
  return open.find(({ id }) => begun[id]) ?? open[0];
}

/** From the finished lesson on, and then from the start. */
export function nextLessonAfter(id: string, groups: LessonGroup[], completed: Set<string>) {
  const lessons = lessonsIn(groups);
  const after = lessons.findIndex((lesson) => lesson.id === id) + 1;
  return [...lessons.slice(after), ...lessons.slice(0, after)].find(
    (lesson) => lesson.id !== id && !completed.has(lesson.id),
  );
}
