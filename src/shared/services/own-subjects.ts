import { getPlanSubjects } from "~/lib/account/user-stats.ts";

/** The student's subjects in their order; whoever has chosen none yet begins with those that everybody writes. */
export function ownSubjects() {
  const chosen = getPlanSubjects();
  return chosen.length > 0 ? chosen : ["Mathematics", "English Language"];
}
