import { toSlug } from "#common/slugs.ts";
import { getPlanSubjects, readUserStats } from "../account/user-stats.ts";
import { loadVersions } from "../subjects/versions.ts";

/** The student's subjects that are on this computer, then any others that are. */
export function getDownloadedSubjectSlugs(stats = readUserStats(), versions = loadVersions()) {
  const chosen = getPlanSubjects(stats).map(toSlug);
  const installed = Object.keys(versions);
  if (installed.length === 0) return chosen;
  return [
    ...chosen.filter((slug) => installed.includes(slug)),
    ...installed.filter((slug) => !chosen.includes(slug)),
  ];
}
