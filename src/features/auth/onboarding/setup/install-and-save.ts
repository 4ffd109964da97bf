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
import { publish } from "../../../../core/publish.ts";
import { downloadSubject } from "../../../../core/services/downloadManager.ts";
import { LOCAL, rememberSubject } from "../../../../core/services/subject-versions.ts";
import { saveStudentProfile } from "../../save-student-profile.ts";
import { EXAM, type SetupChoice } from "./choice.ts";

publish({ _downloadSubject: downloadSubject });

interface Mode {
  /** The student's class, or empty if the set-up didn't ask for it. */
  stage: string;
  isOnExamTrack: boolean;
}

/**
 * Installs the chosen subjects and saves the choices. Resolves to the names of the subjects that could not be
 * installed. Throws only if the choices can't be saved.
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
  // The subject was installed before, so its version is already recorded.
  if (!installed && loadVersions()[slug]) return;
  const { version, ...counts } = installed ?? { version: LOCAL, questions: 0, flashcards: 0 };
  rememberSubject(slug, name, version, counts);
}

/** Initial statistics of a new student. */
const FIRST_FIGURES = { questionsSolved: 0, accuracy: 100, streak: 1, testsTaken: 0, history: [] };

function saveStats({ nickname, department, subjects, examDate, dailyGoalHours }: SetupChoice) {
  // Examinations that were added elsewhere keep their dates.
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
    studyGoalHours: dailyGoalHours,
    isNewUser: false,
  };
  assertStored(stored.userStats.write(stats), "Your subjects");
}

const saveProfile = ({ department, examDate }: SetupChoice, { stage, isOnExamTrack }: Mode) =>
  saveStudentProfile("setup", {
    // Students who only change their subjects aren't asked for their class.
    ...(stage && { gradeLevel: stage }),
    examTrack: isOnExamTrack,
    examTypes: isOnExamTrack ? readUserStats().exams : [],
    examDate: isOnExamTrack ? examDate : null,
    department,
  });
