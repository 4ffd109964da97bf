import { join } from "node:path";
import { messageOf } from "../../common/failure.ts";
import { openQuestionBank, type QuestionBank } from "../db/connection.ts";
import type { Application } from "./application.ts";

/** Opens the student's question bank. A failure says why, in the words that every later query repeats. */
export async function openLocalDatabase({ userData, log }: Application): Promise<QuestionBank> {
  try {
    return openQuestionBank(join(userData, "vazuzevu.db"));
  } catch (failure) {
    log.error("DB auto-init failed:", messageOf(failure));
    throw new Error(`Local database unavailable: ${messageOf(failure)}`, { cause: failure });
  }
}
