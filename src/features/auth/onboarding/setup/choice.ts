import { COMPULSORY_SUBJECT, type Department } from "~/lib/onboarding/onboarding-config.ts";

/** What the student has chosen so far; each step fills in its part. */
export interface SetupChoice {
  nickname: string;
  /** A data URL; empty without one. */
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
