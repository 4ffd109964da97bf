import { profile as rows } from "#common/api/profile.ts";
import { call } from "../api/call.ts";
import { migrateLegacyTracks } from "./exam-tracks.ts";

export type AccountProfile = Awaited<ReturnType<typeof readAccountProfile>>;

/** Returns the class, exams and subjects that the account knows. Rejects if they can't be read. */
export async function readAccountProfile() {
  const { profile = {} } = await call(rows.read);
  const { educationStage = null, examTracks, department = null, subjects = [], dailyGoalHours } = profile;
  return {
    educationStage,
    examTracks: migrateLegacyTracks({ examTracks }),
    department,
    subjects,
    dailyGoalHours,
  };
}
