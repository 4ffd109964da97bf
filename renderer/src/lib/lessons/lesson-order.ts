import type { LessonGroup } from "../subjects/synced-content.ts";

/* Determines the next lesson of a subject. */

export const lessonsIn = (groups: LessonGroup[]) => groups.flatMap(({ lessons }) => lessons);

/** Lessons in progress come before new ones. */
export function upNextIn(groups: LessonGroup[], completed: Set<string>, begun: Record<string, unknown>) {
  const open = lessonsIn(groups).filter(({ id }) => !completed.has(id));
  return open.find(({ id }) => begun[id]) ?? open[0];
}

/** The next unfinished lesson after this one, starting over at the end. */
export function nextLessonAfter(id: string, groups: LessonGroup[], completed: Set<string>) {
  const lessons = lessonsIn(groups);
  const after = lessons.findIndex((lesson) => lesson.id === id) + 1;
  return [...lessons.slice(after), ...lessons.slice(0, after)].find(
    (lesson) => lesson.id !== id && !completed.has(lesson.id),
  );
}
