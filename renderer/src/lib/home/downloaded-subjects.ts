import { toSlug } from "#common/slugs.ts";
import { getPlanSubjects } from "../account/user-stats.ts";
import { stored } from "../stored.ts";

/** The student's subjects that are on this computer, then any others that are. */
export function getDownloadedSubjectSlugs() {
  const chosen = getPlanSubjects().map(toSlug);
  const installed = Object.keys(stored.contentVersions.read());
  if (installed.length === 0) return chosen;
  return [
    ...chosen.filter((slug) => installed.includes(slug)),
    ...installed.filter((slug) => !chosen.includes(slug)),
  ];
}
