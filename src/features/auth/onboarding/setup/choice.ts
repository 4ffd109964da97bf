import { getExamTracks } from "~/lib/account/student-profile-sync.ts";
import { getPlanSubjects, readUserStats } from "~/lib/account/user-stats.ts";
import { COMPULSORY_SUBJECT, type Department, SUBJECTS_DB } from "~/lib/onboarding/onboarding-config.ts";

export const EXAM = "JAMB";

/** What the student has chosen so far; each step fills in its part. */
export interface SetupChoice {
  nickname: string;
  /** A data URL; empty without a new one. */
  picture: string;
  department: Department | null;
  /** In the order of choosing. */
  subjects: string[];
  /** "2027-04-17" */
  examDate: string;
  dailyGoalHours: number;
}

export const nothingChosen = (): SetupChoice => ({
  nickname: "",
  picture: "",
  department: null,
  subjects: [COMPULSORY_SUBJECT],
  examDate: "",
  dailyGoalHours: 4,
});

/** For who comes back to add a subject: what they don't change stays. */
export function chosenBefore(): SetupChoice {
  const { nickname = "", department, dailyGoalHours } = readUserStats();
  const first = nothingChosen();
  const known = Object.keys(SUBJECTS_DB) as Department[];
  return {
    ...first,
    nickname,
    department: known.find((id) => id === department?.toLowerCase()) ?? null,
    subjects: [...new Set([...first.subjects, ...getPlanSubjects()])],
    examDate: getExamTracks().find(({ examType }) => examType === EXAM)?.examDate ?? "",
    dailyGoalHours: dailyGoalHours ?? first.dailyGoalHours,
  };
}
