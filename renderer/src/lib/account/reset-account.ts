import { SUBJECTS } from "#common/subjects.ts";
import { bridge } from "../bridge.ts";
import { writing } from "../learn/records/learning-database.ts";
import type { TableName } from "../learn/records/learning-tables.ts";
import { forgetTestCopies } from "../practice/sitting/test-copy.ts";
import { clearSession } from "../session/session.ts";
import { forgetRecords } from "../storage/archived-storage.ts";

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
  await clearLearning("docs");
  forgetRecords("computer");
  localStorage.clear();
}

/** Signs the student out and deletes their records, but not shared values or other students' records. */
export async function forgetStudentHere() {
  await forgetTestCopies();
  await clearLearning("events", "state");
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

/** Opening the learning store first archives what it still contains of another student. */
const clearLearning = (...tables: TableName[]) =>
  writing(tables, async (records) => {
    for (const table of tables) records.clear(table);
  }).catch(() => {});
