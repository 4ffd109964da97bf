import { toSlug } from "#common/slugs.ts";
import { getPlanSubjects } from "../account/user-stats.ts";
import { loadVersions } from "../subjects/versions.ts";

/** Returns the subjects on this computer: the student's own in their order, then all others. */
export function getDownloadedSubjectSlugs() {
  const chosen = getPlanSubjects().map(toSlug);
  const installed = Object.keys(loadVersions());
  if (installed.length === 0) return chosen;
  return [
    ...chosen.filter((slug) => installed.includes(slug)),
    ...installed.filter((slug) => !chosen.includes(slug)),
  ];
}
