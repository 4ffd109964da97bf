import { median, questionOf, timed } from "#tests/measure.ts";
import { bankHandlers } from "../../main/db/bank-handlers.ts";
import { openQuestionBank } from "../../main/db/connection.ts";
import { toStoredRow } from "../../main/db/content/content-rows.ts";
import { writeRows } from "../../main/db/content/write-rows.ts";
import { questions } from "../../main/db/schema.ts";

/*
 * Measures queries on a bank of 60,000 questions in 36 subjects: dealing questions, compared with the bare SQL query, and
 * the queries that pages run for each subject. The window is blocked meanwhile.
 */

const ROUNDS = 31;
const RATIO_AT_MOST = 1.3;
const READ_AT_MOST_MS = 10;

const bank = openQuestionBank("");
for (let subject = 0; subject < 36; subject++) {
  const rows = Array.from({ length: subject === 0 ? 5000 : 1572 }, (_, at) =>
    toStoredRow.questions(`subject-${subject}`, questionOf(at)),
  );
  writeRows(bank, questions, rows);
}

const bare = bank.$client.prepare(`
  SELECT *
  FROM questions
  WHERE subject = 'subject-0'
    AND question_text <> ''
    AND correct_answer <> ''
    AND question_type = 'mcq'
    AND coalesce(novel_status, '') <> 'historical'
  ORDER BY random()
  LIMIT 60
`);
const bareMs = await typicalMs(() => bare.all());
const dealMs = await typicalMs(() => bankHandlers.getPracticeQuestions(bank, "subject-0", null, 60));
const ratio = dealMs / bareMs;
console.log(`Dealing 60 of 5,000 questions: ${ratio.toFixed(2)} × the bare query (at most ${RATIO_AT_MOST})`);

const reads = {
  "Year counts": () => bankHandlers.getPracticeYearCounts(bank, "subject-7"),
  "Topic tags": () => bankHandlers.getTopicTags(bank, "subject-7"),
  "Paper catalog": () => bankHandlers.getPaperCatalogRows(bank, "subject-7"),
  Search: () => bankHandlers.searchQuestions(bank, "subject-7", "membrane osmosis", 20),
};
let slowestMs = 0;
for (const [name, read] of Object.entries(reads)) {
  const readMs = await typicalMs(read);
  slowestMs = Math.max(slowestMs, readMs);
  console.log(`${name} of a subject among 36: ${readMs.toFixed(1)} ms (at most ${READ_AT_MOST_MS})`);
}
process.exitCode = ratio > RATIO_AT_MOST || slowestMs > READ_AT_MOST_MS ? 1 : 0;

async function typicalMs(run: () => unknown) {
  const timesMs: number[] = [];
  for (let round = 0; round < ROUNDS; round++) timesMs.push(await timed(run));
  return median(timesMs);
}
