import { slugInWords, subKey, toSlug } from "#common/slugs.ts";
import { SUBJECTS } from "#common/subjects.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { cachedSubjectCatalog, resolveName, resolveSlug } from "./catalog.ts";

/* Converts between names and slugs of subjects, using the cached catalog. */

export function subjectSlugOf(subject: string, subjects = cachedSubjectCatalog().subjects) {
  const slug = resolveSlug(subject, subjects);
  // The subject's rows may be stored under the slug of a newer name that the catalog doesn't know as an alias.
  return subjects.some((known) => known.slug === slug) ? slug : toSlug(subject.trim());
}

/** Returns the display name for a slug. Unknown subjects get a name made from the slug. */
export function subjectName(subject: string | null | undefined) {
  if (!subject) return "";
  const name = resolveName(subject, cachedSubjectCatalog().subjects);
  return name === subject ? slugInWords(name) : name;
}

/** Returns the name in the student's list for a slug, if it is there. */
export const installedNameFor = (slug: string) =>
  getInstalledSubjectNames().find((name) => toSlug(name) === slug || subjectSlugOf(name) === slug);

/** Returns the display name for a slug of the question bank. The student's own names help with unknown subjects. */
export const displaySubjectName = (slug: string, ownNames: string[] = []) =>
  SUBJECTS.find((subject) => subject.slug === slug)?.name ??
  ownNames.find((name) => subKey(name) === slug) ??
  slugInWords(slug);

export function subjectAccent(subject: string) {
  const { subjects } = cachedSubjectCatalog();
  const slug = resolveSlug(subject, subjects);
  return subjects.find((known) => known.slug === slug)?.color || undefined;
}
