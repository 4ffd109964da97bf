import type { SubjectManifest } from "#common/learn/documents.ts";
import { type Learner, learnerOf } from "./learner.ts";
import { allEvents, localManifest } from "./records/store.ts";
import { syncSubject } from "./records/sync-documents.ts";

export interface SubjectLessons {
  manifest: SubjectManifest;
  learner: Learner;
}

/** Shows the stored lessons at once, then those updated from the server. Throws if the server can't be reached. */
export async function loadSubjectLessons(subject: string, show: (lessons: SubjectLessons) => void) {
  if (!subject) throw new Error("The address names no subject.");
  const [stored, events] = await Promise.all([localManifest(subject), allEvents()]);
  const learner = learnerOf(events);
  if (stored) show({ manifest: stored, learner });
  show({ manifest: await syncSubject(subject), learner });
}
