import { toBundleSlug } from "#common/slugs.ts";
import { markLessonFinished } from "~/lib/lessons/lesson-positions.ts";
import { stored } from "~/lib/storage/stored.ts";

/** For the module map and the learning path, and for the shipping pages, which keep a list of their own. */
export function markLessonComplete({ id, subject }: { id: string; subject: string }) {
  for (const played of [stored.playedLessons, stored.playedLessonsOf(toBundleSlug(subject))])
    played.keep([...new Set([...played.read(), id])]);
  markLessonFinished(id);
}
