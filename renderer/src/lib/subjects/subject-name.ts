import { subKey } from "#common/slugs.ts";
import { SUBJECTS } from "#common/subjects.ts";

/** What students read for a subject of the question bank; the names of their own subjects help with unknown ones. */
export const displaySubjectName = (slug: string, ownNames: string[] = []) =>
  SUBJECTS.find((subject) => subject.slug === slug)?.name ??
  ownNames.find((name) => subKey(name) === slug) ??
  slug
    .split("-")
    .filter(Boolean)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(" ");
