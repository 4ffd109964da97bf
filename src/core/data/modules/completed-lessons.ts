import { stored } from "~/lib/storage/stored.ts";

/**
 * Merges three lists: the subject's completed lessons, those of all subjects, because a lesson may name its subject
 * differently, and those of the renderer's pages.
 */
export const completedLessonIds = (subjectKey: string) => [
  ...new Set(
    [stored.playedLessonsOf(subjectKey), stored.playedLessons, stored.completedLessons].flatMap((list) =>
      list.read(),
    ),
  ),
];
