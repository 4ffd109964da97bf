import { existsSync, readdirSync } from "node:fs";
import { basename, join } from "node:path";
import type * as z from "zod";
import { readWritten } from "../written-file.ts";
import { courseFaults } from "./course-faults.ts";
import {
  lessonSchema,
  readingSchema,
  streamSchema,
  topicsSchema,
  unitsSchema,
  type WrittenCourse,
} from "./document-schemas.ts";

/** Reads all subjects of content/learn. Invalid files are left out and reported in `faults`. */
export function readCourses(content = "content") {
  const root = join(content, "learn");
  const faults: string[] = [];
  const courses = readdirSync(root, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name: slug }): WrittenCourse => {
      const documents = <Doc extends { id: string }>(folder: string, schema: z.ZodType<Doc>) =>
        filesIn(join(root, slug, folder)).flatMap((name) => {
          const file = `${slug}/${folder}/${name}`;
          const doc = readWritten(root, file, schema, faults);
          if (doc && doc.id !== basename(name, ".yaml"))
            faults.push(`${file}: the file is named after the id, ${doc.id}`);
          return doc ?? [];
        });
      const syllabus = readWritten(content, `${slug}/subject.yaml`, topicsSchema, faults);
      return {
        slug,
        topics: syllabus?.topics.map(({ id }) => id) ?? [],
        units: readWritten(root, `${slug}/units.yaml`, unitsSchema, faults) ?? [],
        lessons: documents("lessons", lessonSchema),
        readings: documents("readings", readingSchema),
        cards: readWritten(root, `${slug}/stream.yaml`, streamSchema, faults) ?? [],
      };
    });
  // If a file is invalid, references to it would be reported as faults, too, so only its own faults are.
  const subjects = readdirSync(content);
  return {
    courses,
    faults: faults.length > 0 ? faults.map((fault) => `learn/${fault}`) : courseFaults(courses, subjects),
  };
}

const filesIn = (folder: string) => (existsSync(folder) ? readdirSync(folder).sort() : []);
