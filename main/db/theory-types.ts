import { sql } from "drizzle-orm";
import type { QuestionBank } from "./connection.ts";
import { questions } from "./schema.ts";

/**
 * Older content sends written questions as objective ones with blank options; this marks them as
 * written, in one subject or in the whole bank.
 */
export function backfillTheoryTypes(bank: QuestionBank, slug: string | null) {
  const hasOnlyBlankOptions = sql`
    CASE WHEN json_valid(${questions.options}) THEN NOT EXISTS (
      SELECT 1 FROM json_each(${questions.options}) WHERE trim(coalesce(value, '')) <> ''
    ) END`;
  try {
    bank.run(sql`
      UPDATE questions
      SET question_type = 'theory'
      WHERE ${slug === null ? sql`true` : sql`subject = ${slug}`}
        AND coalesce(question_type, 'mcq') = 'mcq'
        AND trim(question_text) <> ''
        AND ${hasOnlyBlankOptions}
    `);
  } catch (failure) {
    // The questions stay as they came: no install and no opening fails for this.
    console.warn("[DB] theory questions stay unmarked:", failure);
  }
}
