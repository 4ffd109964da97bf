import { deleteDB } from "idb";
import { SUBJECTS } from "#common/subjects.ts";
import { bridge } from "../bridge.ts";
import { forgetTestCopies } from "../practice/sitting/test-copy.ts";
import { clearSession } from "../session/session.ts";
import { forgetRecords } from "../storage/archived-storage.ts";

/** Name of the object database with the lessons' progress. */
const LEARNING_STORE = "vazuzevu-x";

/**
 * Deletes all subjects, answers and progress from this computer. Continues if a step fails. The caller has to reload
 * the page.
 */
export async function resetAccount() {
  await removeSubjects();
  await clearStorage();
}

/** Like `resetAccount`, but keeps the question bank. */
export async function clearStorage() {
  await forgetStudentHere();
  forgetRecords("computer");
  localStorage.clear();
}

/** Signs the student out and deletes their records, but not shared values or other students' records. */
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

/** If the page still has the database open, the browser deletes it once the page is closed. */
const forgetLearning = () =>
  new Promise<void>((done, fail) => {
    deleteDB(LEARNING_STORE, { blocked: () => done() }).then(done, fail);
  });
