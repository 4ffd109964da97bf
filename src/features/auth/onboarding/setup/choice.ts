import { getExamTracks } from "~/lib/account/student-profile-sync.ts";
import { readUserStats } from "~/lib/account/user-stats.ts";
import { chosenBefore } from "~/lib/onboarding/chosen-before.ts";
import { COMPULSORY_SUBJECT, type Department } from "~/lib/onboarding/onboarding-config.ts";

export const EXAM = "JAMB";

/** The student's choices during set-up. Each step fills in its fields. */
export interface SetupChoice {
  nickname: string;
  /** A data URL, or empty if the student chose no new picture. */
  picture: string;
  department: Department | null;
  /** In the order in which the student chose them. */
  subjects: string[];
  /** Such as "2027-04-17". */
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

/** Returns the stored choices, for students who come back to add a subject. */
export const choiceBefore = (): SetupChoice => ({
  ...nothingChosen(),
  ...chosenBefore(),
  nickname: readUserStats().nickname ?? "",
  examDate: getExamTracks().find(({ examType }) => examType === EXAM)?.examDate ?? "",
});
