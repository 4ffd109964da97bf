import type { LessonDoc, SubjectManifest } from "#common/learn/documents.ts";
import { type Learner, learnerOf } from "./learner.ts";
import { allEvents, localLessons, localManifest } from "./records/store.ts";
import { syncSubject } from "./records/sync-documents.ts";

export interface SubjectLessons {
  manifest: SubjectManifest;
  learner: Learner;
  /** The lessons on this computer. */
  docs: LessonDoc[];
}

/** Shows the stored lessons at once, then those updated from the server. Throws if the server can't be reached. */
export async function loadSubjectLessons(subject: string, show: (lessons: SubjectLessons) => void) {
  if (!subject) throw new Error("The address names no subject.");
  const [stored, events] = await Promise.all([localManifest(subject), allEvents()]);
  const learner = learnerOf(events);
  if (stored) show({ manifest: stored, learner, docs: await localLessons(subject) });
  const manifest = await syncSubject(subject);
  show({ manifest, learner, docs: await localLessons(subject) });
}
