import { messageOf } from "#common/failure.ts";
import type { QuestionBank } from "../db/connection.ts";
import { dedupeSyllabusKeys } from "../db/content/content-sync.ts";
import { openStudentBank } from "../db/open-student-bank.ts";
import type { Application, Log } from "./application.ts";

/** Opens the student's question bank. A failure says why, in the words that every later query repeats. */
export async function openLocalDatabase(application: Application) {
  const { log } = application;
  try {
    const bank = await openStudentBank(application);
    tidySyllabus(bank, log);
    return bank;
  } catch (failure) {
    log.error("DB auto-init failed:", messageOf(failure));
    throw new Error(`Local database unavailable: ${messageOf(failure)}`, { cause: failure });
  }
}

function tidySyllabus(bank: QuestionBank, log: Log) {
  try {
    const removed = dedupeSyllabusKeys(bank);
    if (removed > 0) log.info(`[db] removed ${removed} duplicate syllabus rows`);
  } catch (failure) {
    log.warn("[db] syllabus dedupe skipped:", messageOf(failure));
  }
}
