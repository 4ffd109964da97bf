import { slugInWords } from "#common/slugs.ts";
import { assertStored } from "../storage/storage.ts";
import { stored } from "../storage/stored.ts";

/** The notes and videos of the subject that the student has finished. */
export const getCompletedLessons = (subject: string) => new Set(stored.finishedReadings(subject).read());

export function markLessonCompleted(subject: string, id: string) {
  const finished = [...getCompletedLessons(subject).add(id)];
  assertStored(stored.finishedReadings(subject).write(finished), "What you have finished");
}

export const unitLabel = slugInWords;
