import type { ExamTrack } from "../../../../common/records.ts";
import apiClient from "../api/client.ts";
import { ENDPOINTS } from "../api/config.ts";
import { nearestDate } from "./exam-tracks.ts";

export interface AcademicProfile {
  educationStage?: string | null;
  examTracks?: ExamTrack[];
  department?: string | null;
  subjects?: string[];
  dailyGoalHours?: number | null;
}

const SETUP_DONE = { introSeen: true, academicDone: true, completed: true, version: 1 };

/** Sends the academic profile to the account; false when the server could not be reached or refused it. */
export async function syncProfileToServer(profile: AcademicProfile) {
  const {
    educationStage = null,
    examTracks = [],
    department = null,
    subjects = [],
    dailyGoalHours,
  } = profile;
  try {
    await apiClient.put(
      ENDPOINTS.PROFILE,
      {
        educationStage,
        examTracks,
        targetExams: examTracks.map(({ examType }) => examType),
        examDate: nearestDate(examTracks),
        department,
        subjects,
        ...(Number.isFinite(dailyGoalHours) && { dailyGoalHours }),
        ...(examTracks.length > 0 && { onboarding: SETUP_DONE }),
      },
      { skipAuthRedirect: true },
    );
    return true;
  } catch {
    return false;
  }
}
