import type { QuestionRow } from "#common/records.ts";
import { bridge } from "~/lib/bridge.ts";

/**
 * Questions that were asked before, by id, as the question bank has them today: a corrected key reaches old
 * results and mistakes in no other way. Those that the bank has no longer are missing.
 */
export async function questionsToday(ids: string[]): Promise<ReadonlyMap<string, QuestionRow>> {
  const rows = await Promise.resolve(bridge()?.query?.getQuestionsById(ids)).catch(() => undefined);
  return new Map(rows?.map((row) => [row.id, row]));
}
