import { deleteDB } from "idb";
import { SUBJECTS } from "#common/subjects.ts";
import { bridge } from "../bridge.ts";
import { forgetTestCopies } from "../practice/sitting/test-copy.ts";
import { clearSession } from "../session/session.ts";
import { forgetRecords } from "../storage/archived-storage.ts";

/** Where the lessons' own progress is kept. */
const LEARNING_STORE = "vazuzevu-x";

/**
 * Makes this computer as good as new: the next student must not find the last one's subjects, answers or
 * progress. A step that fails stops no other. The caller loads the page anew.
 */
export async function resetAccount() {
  await removeSubjects();
  await clearStorage();
}

/** The same, but what the question bank holds stays there. */
export async function clearStorage() {
  await forgetStudentHere();
  forgetRecords("computer");
  localStorage.clear();
}

/** Signs the student out and leaves nothing of theirs, but all that is the computer's or another student's. */
export async function forgetStudentHere() {
  await forgetTestCopies();
  await forgetLearning().catch(() => {});
  clearSession();
  forgetRecords("student");
  sessionStorage.clear();
}

async function removeSubjects() {
  const { query, mutation } = bridge() ?? {};
  const installed = (await query?.listInstalledSubjects().catch(() => [])) ?? [];
  // Only subjects with questions count as installed; others may have cards or notes.
  const slugs = new Set([...installed, ...SUBJECTS.map(({ slug }) => slug)]);
  for (const slug of slugs) await mutation?.removeSubjectContent(slug).catch(() => {});
}

/** Another part of the page may still read from it; then it goes as soon as the page does. */
const forgetLearning = () =>
  new Promise<void>((done, fail) => {
    deleteDB(LEARNING_STORE, { blocked: () => done() }).then(done, fail);
  });
