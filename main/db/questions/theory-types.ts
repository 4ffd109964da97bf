import { sql } from "drizzle-orm";
import type { QuestionBank } from "../connection.ts";
import { questions } from "../schema.ts";

/** Marks the written questions that an earlier version stored as objective ones with blank options. */
export function backfillTheoryTypes(bank: QuestionBank) {
  const hasOnlyBlankOptions = sql`
    CASE WHEN json_valid(${questions.options}) THEN NOT EXISTS (
      SELECT 1 FROM json_each(${questions.options}) WHERE trim(coalesce(value, '')) <> ''
    ) END`;
  try {
    bank.run(sql`
      UPDATE questions
      SET question_type = 'theory'
      WHERE coalesce(question_type, 'mcq') = 'mcq'
        AND trim(question_text) <> ''
        AND ${hasOnlyBlankOptions}
    `);
  } catch (failure) {
    // Not worth failing an install or an opening for.
    console.warn("[DB] theory questions stay unmarked:", failure);
  }
}
