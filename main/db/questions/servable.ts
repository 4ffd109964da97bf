import { and, eq, type SQL, sql } from "drizzle-orm";
import type { QuestionBank } from "../connection.ts";
import { questions } from "../schema.ts";
import type { BankQuestion } from "./question-rows.ts";

export const isObjective = sql`
  ${questions.questionText} <> ''
  AND ${questions.correctAnswer} <> ''
  AND coalesce(${questions.questionType}, 'mcq') = 'mcq'`;

/** An objective question that may be dealt: it can be marked, and its novel, if any, is still set. */
export const MCQ_ONLY = sql`${isObjective} AND coalesce(${questions.novelStatus}, '') <> 'historical'`;

/** Used by every deal and every count of a subject, so that the numbers shown can also be dealt. */
export const mcqOnly = (slug: string, { keepNovel = false } = {}) =>
  and(eq(questions.subject, slug), keepNovel ? isObjective : MCQ_ONLY);

export const isWritten = sql`coalesce(${questions.questionType}, 'mcq') = 'theory' AND ${questions.questionText} <> ''`;

/**
 * Deals questions in random order. It draws the ids first: sorting whole rows would load all texts of the subject for
 * the few questions that are dealt.
 */
export function deal(bank: QuestionBank, condition: SQL | undefined, limit: number): BankQuestion[] {
  const drawn = bank
    .select({ id: questions.id })
    .from(questions)
    .where(condition)
    .orderBy(sql`random()`)
    .limit(limit);
  return bank.select().from(questions).where(sql`${questions.id} IN ${drawn}`).orderBy(sql`random()`).all();
}
