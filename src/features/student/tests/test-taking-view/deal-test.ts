import { passagesOf } from "#common/passages.ts";
import { resumeSitting } from "~/lib/practice/sitting/open-test.ts";
import { db } from "../../../../core/db/db.ts";
import { withShippedQuestions } from "../../../../core/services/shipped-questions.ts";
import { askedRowOf } from "../../../../shared/questions/asked-row.ts";

/** Continues the test in progress, or deals its questions if it hasn't begun. Keeps passages together. */
export async function dealTest() {
  await db.init();
  return resumeSitting(async (subject, year, count) => {
    const rows = await withShippedQuestions(subject, () => db.getPracticeQuestions(subject, year, count));
    const places = rows.map((row) => ({ groupId: row.group_id, groupPosition: row.group_position, row }));
    return passagesOf(places)
      .flat()
      .map(({ row }) => askedRowOf(row));
  });
}
