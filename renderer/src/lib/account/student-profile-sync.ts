import { profile as rows } from "#common/api/profile.ts";
import type { ExamTrack } from "#common/records.ts";
import { call } from "../api/call.ts";
import { bridge } from "../bridge.ts";
import { examFields, migrateLegacyTracks, subjectsAcrossTracks } from "./exam-tracks.ts";
import { mergeUserStats, readUserStats } from "./user-stats.ts";

/*
 * The student's exams and subjects are stored in three places: in their record in local storage, which pages read, in the
 * question bank's profile, and in their account, for other computers.
 */

interface AcademicProfile {
  educationStage?: string | null;
  examTracks?: ExamTrack[];
  department?: string | null;
  subjects?: string[];
  dailyGoalHours?: number;
}

interface ExamChoice {
  tracks: ExamTrack[];
  gradeLevel?: string | null;
  /** Undefined doesn't change it; null removes it. */
  department?: string | null;
  subjects?: string[];
  dailyGoalHours?: number;
}

export const getExamTracks = () => migrateLegacyTracks(readUserStats());

/** Stores the exams in all three places. A failure in one doesn't affect the others. */
export async function saveExamTracks(choice: ExamChoice) {
  const { tracks, department, dailyGoalHours } = choice;
  // The class is missing if the student only changed their exams.
  const gradeLevel = choice.gradeLevel || readUserStats().educationStage;
  const subjects = choice.subjects ?? subjectsAcrossTracks(tracks);
  const record = examFields(tracks);
  const chosenDepartment = department !== undefined && { department };
  mergeUserStats({
    ...record,
    onboardingVersion: 2,
    ...(gradeLevel && { educationStage: gradeLevel }),
    ...chosenDepartment,
    ...(subjects.length > 0 && { subjects }),
    ...(dailyGoalHours !== undefined && { dailyGoalHours }),
  });
  await bridge()
    ?.mutation.saveStudentProfile({
      ...(gradeLevel && { gradeLevel: gradeLevel as "SS3" }),
      examTrack: tracks.length > 0,
      examTypes: record.exams,
      examDate: record.examDate,
      examTracks: tracks,
      ...chosenDepartment,
    })
    .catch(() => {});
  await syncProfileToServer({
    educationStage: gradeLevel,
    examTracks: tracks,
    department,
    subjects,
    dailyGoalHours,
  });
}

/** Returns the account's profile; null if it is empty or the server can't be reached. */
export async function fetchProfileFromServer() {
  try {
    const { profile } = await call(rows.read);
    if (!profile) return null;
    const { educationStage = null, examTracks, department = null, subjects = [], dailyGoalHours } = profile;
    return {
      educationStage,
      examTracks: migrateLegacyTracks({ examTracks }),
      department,
      subjects,
      dailyGoalHours,
    };
  } catch {
    return null;
  }
}

/** Stores the profile that the student chose on another computer, unless there are exams here. */
export function adoptServerProfile(profile: NonNullable<Awaited<ReturnType<typeof fetchProfileFromServer>>>) {
  const { educationStage, examTracks, department, subjects, dailyGoalHours } = profile;
  if (examTracks.length === 0 || getExamTracks().length > 0) return false;
  mergeUserStats({
    educationStage: educationStage ?? undefined,
    department,
    subjects,
    ...(dailyGoalHours && { dailyGoalHours }),
    ...examFields(examTracks),
    onboardingVersion: 2,
  });
  return true;
}

const SETUP_DONE = { introSeen: true, academicDone: true, completed: true, version: 1 };

/** Sends the academic profile to the account. Returns false if that failed. */
export async function syncProfileToServer(profile: AcademicProfile) {
  const {
    educationStage = null,
    examTracks = [],
    department = null,
    subjects = [],
    dailyGoalHours,
  } = profile;
  const { exams: targetExams, examDate } = examFields(examTracks);
  try {
    await call(rows.save, {
      body: {
        educationStage,
        examTracks,
        targetExams,
        examDate,
        department,
        subjects,
        ...(Number.isFinite(dailyGoalHours) && { dailyGoalHours }),
        ...(examTracks.length > 0 && { onboarding: SETUP_DONE }),
      },
    });
    return true;
  } catch {
    return false;
  }
}
