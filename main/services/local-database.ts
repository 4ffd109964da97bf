import { messageOf } from "../../common/failure.ts";
import type { QuestionBank } from "../db/connection.ts";
import { openStudentBank } from "../db/open-student-bank.ts";
import type { Application } from "./application.ts";

/** Opens the student's question bank. A failure says why, in the words that every later query repeats. */
export async function openLocalDatabase(application: Application): Promise<QuestionBank> {
  try {
    return await openStudentBank(application);
  } catch (failure) {
    application.log.error("DB auto-init failed:", messageOf(failure));
    throw new Error(`Local database unavailable: ${messageOf(failure)}`, { cause: failure });
  }
}
