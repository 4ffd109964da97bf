import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type {
  LessonDoc,
  ReadingDoc,
  StreamCardDoc,
  SubjectManifest,
  VersionedDoc,
} from "#common/learn/documents.ts";

/** What the learn area has of a subject, as computers fetch it. */
export interface PublishedCourse {
  manifest: SubjectManifest;
  lessons: VersionedDoc<LessonDoc>[];
  readings: VersionedDoc<ReadingDoc>[];
  cards: VersionedDoc<StreamCardDoc>[];
}

export const COURSES = "dist/learn";

/** What the build has made from the written lessons, by the subject's slug. */
export function publishedCourses() {
  const files = existsSync(COURSES) ? readdirSync(COURSES).sort() : [];
  return new Map(
    files.map((file): [string, PublishedCourse] => [
      file.replace(".json", ""),
      JSON.parse(readFileSync(join(COURSES, file), "utf8")),
    ]),
  );
}
