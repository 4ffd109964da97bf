import { eq, sql } from "drizzle-orm";
import type { QuestionBank } from "../connection.ts";
import { countRows } from "../count-rows.ts";
import { questions } from "../schema.ts";

/** The slugs of the subjects that hold at least one question. */
export const listInstalledSubjects = (bank: QuestionBank) =>
  // This recursive query jumps through the index from subject to subject. DISTINCT would read every question, and
  // nearly every page needs this list.
  bank
    .all<{ subject: string }>(sql`
      WITH RECURSIVE installed(subject) AS (
        SELECT min(subject) FROM questions
        UNION ALL
        SELECT (SELECT min(subject) FROM questions WHERE subject > installed.subject)
        FROM installed
        WHERE installed.subject IS NOT NULL
      )
      SELECT subject FROM installed WHERE subject IS NOT NULL
    `)
    .map(({ subject }) => subject);

export const countInstalledQuestions = (bank: QuestionBank) => countRows(bank, questions);

export const countSubjectQuestions = (bank: QuestionBank, slug: string) =>
  countRows(bank, questions, eq(questions.subject, slug));
