import { accessSync, constants, renameSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { isLocked, messageOf } from "#common/failure.ts";
import { groups } from "../contract.ts";
import type { QuestionBank } from "../db/connection.ts";
import { dedupeSyllabusKeys } from "../db/content/content-sync.ts";
import { listInstalledSubjects } from "../db/content/installed-subjects.ts";
import { healMissingSubjects } from "../db/content/shipped-content.ts";
import { isDamage } from "../db/damage.ts";
import { writeMeta } from "../db/db-meta.ts";
import { openStudentBank, type Wanted } from "../db/open-student-bank.ts";
import { type Application, type Log, tell } from "./application.ts";

const RETRY_DELAY_MS = 1000;

/**
 * Opens the question bank, once no other program locks it. One that is damaged or can never be opened is replaced by a
 * new one with the shipped content of `subjects`. If opening fails, every later query rejects with the same message.
 */
export async function openLocalDatabase(application: Application, subjects: () => string[], wanted?: Wanted) {
  const { log } = application;
  try {
    const bank = await openUnlocked(application, wanted).catch((failure) => {
      if (!isDamage(failure) && !isOutOfReach(fileIn(application))) throw failure;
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

async function openUnlocked(application: Application, wanted?: Wanted): Promise<QuestionBank> {
  try {
    return await openStudentBank(application, wanted);
  } catch (failure) {
    if (!isLocked(failure)) throw failure;
    application.log.warn("[db] another program uses the question bank:", messageOf(failure));
    await pause(RETRY_DELAY_MS);
    return openUnlocked(application, wanted);
  }
}

/** True if a folder has the file's name, or the file belongs to another user of the computer. */
function isOutOfReach(file: string) {
  if (!statSync(file, { throwIfNoEntry: false })) return false;
  try {
    accessSync(file, constants.R_OK | constants.W_OK);
    return statSync(file).isDirectory();
  } catch {
    return true;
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
  const file = fileIn(application);
  const aside = join(userData, "vazuzevu.damaged.db");
  rmSync(aside, { recursive: true, force: true });
  renameSync(file, aside);
  for (const companion of ["-wal", "-shm"]) rmSync(file + companion, { force: true });
  recordRenewal(application);
  return openStudentBank(application, { subjects });
}

const fileIn = ({ userData }: Application) => join(userData, "vazuzevu.db");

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
