import { getPlanSubjects, readUserStats } from "../account/user-stats.ts";
import { COMPULSORY_SUBJECT, type Department, SUBJECTS_DB } from "./onboarding-config.ts";

/** Returns the stored department, subjects and goal, for students who come back to change them. */
export function chosenBefore(stats = readUserStats()) {
  const subjects = getPlanSubjects(stats);
  const known = Object.keys(SUBJECTS_DB) as Department[];
  return {
    department: known.find((id) => id === stats.department?.toLowerCase()) ?? null,
    subjects: subjects.includes(COMPULSORY_SUBJECT) ? subjects : [COMPULSORY_SUBJECT, ...subjects],
    /** Undefined if it was chosen on another computer. */
    dailyGoalHours: stats.dailyGoalHours,
  };
}
