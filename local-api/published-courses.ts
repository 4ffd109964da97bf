import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { COURSES_FOLDER, type PublishedCourse } from "../scripts/content/published.ts";

/** Reads the courses that the build has made from `content/learn`, by subject slug. */
export function publishedCourses() {
  const files = existsSync(COURSES_FOLDER) ? readdirSync(COURSES_FOLDER).sort() : [];
  return new Map(
    files.map((file): [string, PublishedCourse] => [
      file.replace(".json", ""),
      JSON.parse(readFileSync(join(COURSES_FOLDER, file), "utf8")),
    ]),
  );
}
