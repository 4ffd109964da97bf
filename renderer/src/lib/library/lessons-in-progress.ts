import { inProgressLessons } from "../lessons/lesson-positions.ts";
import { subjectName } from "../subjects/subject-names.ts";
import { getSyncedLesson } from "../subjects/synced-content.ts";

const MAX_LESSONS = 3;

/** Lessons that were started, aren't finished, and still exist on this computer. */
export const lessonsInProgress = () =>
  Object.entries(inProgressLessons())
    .flatMap(([id, { index, total }]) => {
      const lesson = getSyncedLesson(id);
      return lesson ? { id, title: lesson.title, subject: subjectName(lesson.subject), index, total } : [];
    })
    .slice(0, MAX_LESSONS);
