import { stored } from "~/lib/stored.ts";

/** Of the subject with this key, then of all subjects: a lesson may have been finished under another name of its own. */
export const completedLessonIds = (subjectKey: string) => [
  ...new Set([...stored.playedLessonsOf(subjectKey).read(), ...stored.playedLessons.read()]),
];
