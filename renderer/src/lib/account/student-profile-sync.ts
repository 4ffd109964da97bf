import { profile as rows } from "#common/api/profile.ts";
import type { ExamTrack } from "#common/records.ts";
import { call } from "../api/call.ts";
import { bridge } from "../bridge.ts";
import { examFields, migrateLegacyTracks, subjectsAcrossTracks } from "./exam-tracks.ts";
import { mergeUserStats, readUserStats } from "./user-stats.ts";

/*
 * What the student sits and studies stands in three places: in their record on this computer, which the
 * pages read, in the question bank's profile, and in their account, for their next computer.
 */

interface AcademicProfile {
  educationStage?: string | null;
  examTracks?: ExamTrack[];
  department?: string | null;
  subjects?: string[];
  dailyGoalHours?: number | null;
}

interface ExamChoice {
  tracks: ExamTrack[];
  gradeLevel?: string | null;
  /** An absent one stays as it was; null says that there is none. */
  department?: string | null;
  subjects?: string[];
  dailyGoalHours?: number;
}

export const getExamTracks = () => migrateLegacyTracks(readUserStats());

/** Writes the exams in all three places. What one of them refuses, the others keep all the same. */
export async function saveExamTracks(choice: ExamChoice) {
  const { tracks, department, dailyGoalHours } = choice;
  // Who only changes their exams isn't asked for their class again.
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

/** What the account knows of the student; null when that is nothing, or nothing can be learnt. */
export async function fetchProfileFromServer() {
  try {
    const { profile } = await call(rows.read);
    if (!profile) return null;
    const { educationStage = null, examTracks, department = null, subjects = [] } = profile;
    return {
      educationStage,
      examTracks: migrateLegacyTracks({ examTracks }),
      department,
      subjects,
    };
  } catch {
    return null;
  }
}

/** Takes over the exams that the student chose on another computer. Exams that are chosen here stay. */
export function adoptServerProfile(profile: NonNullable<Awaited<ReturnType<typeof fetchProfileFromServer>>>) {
  const { educationStage, examTracks, department, subjects } = profile;
  if (examTracks.length === 0 || getExamTracks().length > 0) return false;
  mergeUserStats({
    educationStage: educationStage ?? undefined,
    department,
    subjects,
    ...examFields(examTracks),
    onboardingVersion: 2,
  });
  return true;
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
