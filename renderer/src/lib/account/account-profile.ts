import { profile as rows } from "#common/api/profile.ts";
import { call } from "../api/call.ts";
import { migrateLegacyTracks } from "./exam-tracks.ts";

export type AccountProfile = Awaited<ReturnType<typeof readAccountProfile>>;

/** Returns what the account knows of the student's set-up; nothing if she left it halfway. Rejects if it can't be read. */
export async function readAccountProfile() {
  const { profile } = await call(rows.read);
  // Earlier versions also sent a set-up that was left before its subjects were chosen.
  const choice = profile?.subjects?.length && profile.examTracks?.length ? profile : {};
  const { educationStage = null, examTracks, department = null, subjects = [], dailyGoalHours } = choice;
  return {
    educationStage,
    examTracks: migrateLegacyTracks({ examTracks }),
    department,
    subjects,
    dailyGoalHours,
  };
}
