import type {
  LessonDoc,
  ReadingDoc,
  StreamCardDoc,
  SubjectManifest,
  VersionedDoc,
} from "#common/learn/documents.ts";
import type { ContentRow } from "#common/records.ts";

/* What the build leaves for the local API to publish, and where. */

export const SUBJECTS_FOLDER = "dist/content";
export const COURSES_FOLDER = "dist/learn";

/** An item of the content sync. */
export interface SyncItem {
  type: string;
  id: string;
  /** The id that a computer keeps it under. */
  localId: string;
  subjectSlug: string;
  payload: ContentRow;
}

/** What the learn area has of a subject, as computers fetch it. */
export interface PublishedCourse {
  manifest: SubjectManifest;
  lessons: VersionedDoc<LessonDoc>[];
  readings: VersionedDoc<ReadingDoc>[];
  cards: VersionedDoc<StreamCardDoc>[];
}
