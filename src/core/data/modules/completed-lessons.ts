import { stored } from "~/lib/storage/stored.ts";

/**
 * Of the subject with this key, then of all subjects: a lesson may have been finished under another name of its own,
 * or in the shipping pages, which keep a list of theirs.
 */
export const completedLessonIds = (subjectKey: string) => [
  ...new Set(
    [stored.playedLessonsOf(subjectKey), stored.playedLessons, stored.completedLessons].flatMap((list) =>
      list.read(),
    ),
  ),
];
