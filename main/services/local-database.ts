import { renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import { messageOf } from "#common/failure.ts";
import { groups } from "../contract.ts";
import type { QuestionBank } from "../db/connection.ts";
import { dedupeSyllabusKeys } from "../db/content/content-sync.ts";
import { listInstalledSubjects } from "../db/content/installed-subjects.ts";
import { healMissingSubjects } from "../db/content/shipped-content.ts";
import { isDamage } from "../db/damage.ts";
import { writeMeta } from "../db/db-meta.ts";
import { openStudentBank, type Wanted } from "../db/open-student-bank.ts";
import { type Application, type Log, tell } from "./application.ts";

/**
 * Opens the question bank. A damaged one is replaced by a new one with the shipped content of `subjects`. If opening
 * fails, every later query rejects with the same message.
 */
export async function openLocalDatabase(application: Application, subjects: () => string[], wanted?: Wanted) {
  const { log } = application;
  try {
    const bank = await openStudentBank(application, wanted).catch((failure) => {
      if (!isDamage(failure)) throw failure;
      return replaceDamagedBank(application, subjects(), failure);
    });
    // The file was deleted or emptied.
    if (isEmpty(bank) && subjects().length > 0) {
      await healMissingSubjects(bank, application.folder, subjects(), {});
      recordRenewal(application);
    }
    tidySyllabus(bank, log);
    return bank;
  } catch (failure) {
    log.error("DB auto-init failed:", messageOf(failure));
    throw new Error(`Local database unavailable: ${messageOf(failure)}`, { cause: failure });
  }
}

/** If reading fails, the damage is handled at the first query instead, which saves the student's rows first. */
function isEmpty(bank: QuestionBank) {
  try {
    return listInstalledSubjects(bank).length === 0;
  } catch {
    return false;
  }
}

/** Replaces a bank whose damage shows while the application runs. */
export async function renewLocalDatabase(
  application: Application,
  damaged: QuestionBank,
  subjects: string[],
  damage: unknown,
) {
  damaged.$client.close();
  const bank = await replaceDamagedBank(application, subjects, damage);
  tell(application.window(), groups.db.onRenewed);
  return bank;
}

async function replaceDamagedBank(application: Application, subjects: string[], damage: unknown) {
  const { userData, log } = application;
  log.error("[db] the question bank is damaged, and a new one takes its place:", messageOf(damage));
  const file = join(userData, "vazuzevu.db");
  renameSync(file, join(userData, "vazuzevu.damaged.db"));
  for (const companion of ["-wal", "-shm"]) rmSync(file + companion, { force: true });
  recordRenewal(application);
  return openStudentBank(application, { subjects });
}

const recordRenewal = ({ userData }: Application) =>
  writeMeta(userData, { renewedAt: new Date().toISOString() });

function tidySyllabus(bank: QuestionBank, log: Log) {
  try {
    const removed = dedupeSyllabusKeys(bank);
    if (removed > 0) log.info(`[db] removed ${removed} duplicate syllabus rows`);
  } catch (failure) {
    log.warn("[db] syllabus dedupe skipped:", messageOf(failure));
  }
}
