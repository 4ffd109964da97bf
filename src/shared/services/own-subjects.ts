import { getPlanSubjects } from "~/lib/account/user-stats.ts";

/** Returns the student's subjects in order, or the two compulsory ones if they haven't chosen any yet. */
export function ownSubjects() {
  const chosen = getPlanSubjects();
  return chosen.length > 0 ? chosen : ["Mathematics", "English Language"];
}
