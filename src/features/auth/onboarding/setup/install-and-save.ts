import { toSlug } from "#common/slugs.ts";
import { examFields } from "~/lib/account/exam-tracks.ts";
import { changeUser } from "~/lib/account/profile-fields.ts";
import { getExamTracks } from "~/lib/account/student-profile-sync.ts";
import { getPlanSubjects, readUserStats } from "~/lib/account/user-stats.ts";
import { installAll, type Report } from "~/lib/onboarding/install-all.ts";
import { isSetupComplete, markSetupComplete } from "~/lib/session/session.ts";
import { assertStored } from "~/lib/storage/storage.ts";
import { stored } from "~/lib/storage/stored.ts";
import { loadVersions } from "~/lib/subjects/versions.ts";
import { downloadSubject } from "../../../../core/services/downloadManager.ts";
import { LOCAL, rememberSubject } from "../../../../core/services/subject-versions.ts";
import { keepStudentProfile } from "../../keep-student-profile.ts";
import { EXAM, type SetupChoice } from "./choice.ts";

interface Mode {
  /** The student's class; empty when it was not asked for. */
  stage: string;
  isOnExamTrack: boolean;
}

/**
 * Installs the chosen subjects and saves the choice. Answers the names of those that can't be had now; fails only
 * when the choice can't be kept.
 */
export async function installAndSave(choice: SetupChoice, mode: Mode, onProgress: Report) {
  const { nickname, picture, subjects } = choice;
  if (picture) {
    assertStored(stored.userAvatar.write(picture), "Your picture");
    changeUser({ profilePicture: picture });
  }
  assertStored(stored.userNickname.write(nickname), "Your nickname");
  onProgress(0, "Starting download...");
  const before = getPlanSubjects();
  const added = subjects.filter((name) => !before.includes(name) || !loadVersions()[toSlug(name)]);
  const missing = await installAll(added, install, onProgress, "unavailable — continuing...");
  saveStats(choice);
  markSetupComplete("true");
  assertStored(isSetupComplete(), "Your set-up");
  await saveProfile(choice, mode);
  return missing;
}

async function install(name: string, onProgress: Report) {
  const slug = toSlug(name);
  const { installed } = await downloadSubject(name, onProgress);
  // What stayed as it was has its record already.
  if (!installed && loadVersions()[slug]) return;
  const { version, ...counts } = installed ?? { version: LOCAL, questions: 0, flashcards: 0 };
  rememberSubject(slug, name, version, counts);
}

/** Figures of a student who has done nothing yet. */
const FIRST_FIGURES = { questionsSolved: 0, accuracy: 100, streak: 1, testsTaken: 0, history: [] };

function saveStats({ nickname, department, subjects, examDate, dailyGoalHours }: SetupChoice) {
  // Other examinations, which were chosen elsewhere, keep their dates.
  const others = getExamTracks().filter(({ examType }) => examType !== EXAM);
  const stats = {
    ...FIRST_FIGURES,
    ...readUserStats(),
    name: nickname,
    nickname,
    department,
    subjects,
    ...examFields([{ examType: EXAM, examDate, subjects }, ...others]),
    dailyGoalHours,
    isNewUser: false,
  };
  assertStored(stored.userStats.write(stats), "Your subjects");
}

const saveProfile = ({ department, examDate }: SetupChoice, { stage, isOnExamTrack }: Mode) =>
  keepStudentProfile("setup", {
    // Who only changes their subjects isn't asked for their class again.
    ...(stage && { gradeLevel: stage }),
    examTrack: isOnExamTrack,
    examTypes: isOnExamTrack ? readUserStats().exams : [],
    examDate: isOnExamTrack ? examDate : null,
    department,
  });
