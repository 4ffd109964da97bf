import { slugInWords, toSlug } from "#common/slugs.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { cachedSubjectCatalog, resolveName, resolveSlug } from "./catalog.ts";

/* What the catalog on this computer says about a subject, however it is named. */

export const subjectSlugOf = (subject: string) => resolveSlug(subject, cachedSubjectCatalog().subjects);

/** The name that students read, for a slug. A subject that the catalog lacks is named by its slug. */
export function subjectName(subject: string | null | undefined) {
  if (!subject) return "";
  const name = resolveName(subject, cachedSubjectCatalog().subjects);
  return name === subject ? slugInWords(name) : name;
}

/** What the student's own list calls the subject of a slug, if it is there. */
export const installedNameFor = (slug: string) =>
  getInstalledSubjectNames().find((name) => toSlug(name) === slug || subjectSlugOf(name) === slug);

export function subjectAccent(subject: string) {
  const { subjects } = cachedSubjectCatalog();
  const slug = resolveSlug(subject, subjects);
  return subjects.find((known) => known.slug === slug)?.color || undefined;
}
