import { passagesOf } from "#common/passages.ts";
import { resumeSitting } from "~/lib/practice/sitting/open-test.ts";
import type { AskedRow } from "~/lib/practice/stored-question.ts";
import { db } from "../../../../core/db/db.ts";
import type { LegacyQuestionRow } from "../../../../core/db/rows.ts";
import { withShippedQuestions } from "../../../../core/services/shipped-questions.ts";
import { askedRowOf } from "../../../../shared/questions/asked-row.ts";

/** Continues the test in progress, or deals its questions if it hasn't begun. Keeps passages together. */
export async function dealTest() {
  await db.init();
  const sitting = await resumeSitting(async (subject, year, count) => {
    const rows = await withShippedQuestions(subject, () => db.getPracticeQuestions(subject, year, count));
    const places = rows.map((row) => ({ groupId: row.group_id, groupPosition: row.group_position, row }));
    return passagesOf(places)
      .flat()
      .map(({ row }) => askedRowOf(row));
  }, attachedRow);
  const dealt = sitting?.subjects.map(({ name }) => name) ?? [];
  const skipped = Object.keys(sitting?.session.subjects ?? {}).filter((name) => !dealt.includes(name));
  if (skipped.length > 0) console.warn("[TestTaking] Subjects with no questions (skipped):", ...skipped);
  return sitting;
}

/** Questions that were attached by older versions of these pages have the form of the question bank client. */
const attachedRow = (row: AskedRow | LegacyQuestionRow) => ("question_text" in row ? askedRowOf(row) : row);
