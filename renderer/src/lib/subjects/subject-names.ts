import { slugInWords, subKey, toSlug } from "#common/slugs.ts";
import { SUBJECTS } from "#common/subjects.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { cachedSubjectCatalog, resolveName, resolveSlug } from "./catalog.ts";

/* What the catalog on this computer says about a subject, however it is named. */

export function subjectSlugOf(subject: string, subjects = cachedSubjectCatalog().subjects) {
  const slug = resolveSlug(subject, subjects);
  // The subject's rows may be stored under the slug of a newer name that the catalog doesn't know as an alias.
  return subjects.some((known) => known.slug === slug) ? slug : toSlug(subject.trim());
}

/** The name that students read, for a slug. A subject that the catalog lacks is named by its slug. */
export function subjectName(subject: string | null | undefined) {
  if (!subject) return "";
  const name = resolveName(subject, cachedSubjectCatalog().subjects);
  return name === subject ? slugInWords(name) : name;
}

/** What the student's own list calls the subject of a slug, if it is there. */
export const installedNameFor = (slug: string) =>
  getInstalledSubjectNames().find((name) => toSlug(name) === slug || subjectSlugOf(name) === slug);

/** What students read for a subject of the question bank; the names of their own subjects help with unknown ones. */
export const displaySubjectName = (slug: string, ownNames: string[] = []) =>
  SUBJECTS.find((subject) => subject.slug === slug)?.name ??
  ownNames.find((name) => subKey(name) === slug) ??
  slugInWords(slug);

export function subjectAccent(subject: string) {
  const { subjects } = cachedSubjectCatalog();
  const slug = resolveSlug(subject, subjects);
  return subjects.find((known) => known.slug === slug)?.color || undefined;
}
