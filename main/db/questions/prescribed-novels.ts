import { and, count, desc, eq, max, min, ne, sql } from "drizzle-orm";
import type { QuestionBank } from "../connection.ts";
import { readLimit } from "../limit.ts";
import { questions } from "../schema.ts";
import type { BankQuestion } from "./question-rows.ts";
import { deal, isObjective } from "./servable.ts";

/** The set novels with questions in the bank, current ones first. */
export function getPrescribedNovels(bank: QuestionBank, subject?: string) {
  const { novelTitle, novelStatus, year } = questions;
  try {
    return bank
      .select({
        title: novelTitle,
        status: sql<string>`coalesce(${novelStatus}, 'unknown')`,
        questions: count(),
        yearFrom: min(year),
        yearTo: max(year),
      })
      .from(questions)
      .where(and(ne(novelTitle, ""), subject ? eq(questions.subject, subject) : undefined))
      .groupBy(novelTitle, novelStatus)
      .orderBy(sql`coalesce(${novelStatus}, '') <> 'current'`, desc(max(year)))
      .all();
  } catch {
    return [];
  }
}

/** Deals questions on a novel, even if it is no longer set. */
export function getNovelQuestions(
  bank: QuestionBank,
  title: string,
  limit?: string | number | null,
): BankQuestion[] {
  const most = Math.min(200, Math.max(1, readLimit(limit, 40)));
  return deal(bank, and(eq(questions.novelTitle, title), isObjective), most);
}
