import { toSlug } from "#common/slugs.ts";
import { getPlanSubjects, readUserStats } from "../account/user-stats.ts";
import { loadVersions } from "../subjects/versions.ts";

/** Returns the subjects on this computer: the student's own in their order, then all others. */
export function getDownloadedSubjectSlugs(stats = readUserStats(), versions = loadVersions()) {
  const chosen = getPlanSubjects(stats).map(toSlug);
  const installed = Object.keys(versions);
  if (installed.length === 0) return chosen;
  return [
    ...chosen.filter((slug) => installed.includes(slug)),
    ...installed.filter((slug) => !chosen.includes(slug)),
  ];
}
