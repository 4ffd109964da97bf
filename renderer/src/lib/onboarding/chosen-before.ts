import { getPlanSubjects, readUserStats } from "../account/user-stats.ts";
import { getStudyGoalHours } from "../home/dashboard-stats.ts";
import { COMPULSORY_SUBJECT, type Department, SUBJECTS_DB } from "./onboarding-config.ts";

/** Returns the stored department, subjects and goal, for students who come back to change them. */
export function chosenBefore() {
  const { department } = readUserStats();
  const known = Object.keys(SUBJECTS_DB) as Department[];
  return {
    department: known.find((id) => id === department?.toLowerCase()) ?? null,
    subjects: [...new Set([COMPULSORY_SUBJECT, ...getPlanSubjects()])],
    dailyGoalHours: getStudyGoalHours(),
  };
}
