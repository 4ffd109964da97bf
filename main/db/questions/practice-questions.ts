import { and, desc, eq, inArray, isNotNull, sql } from "drizzle-orm";
import type { YearCount } from "#common/records.ts";
import { toSlug } from "#common/slugs.ts";
import type { QuestionBank } from "../connection.ts";
import { readLimit } from "../limit.ts";
import { questions } from "../schema.ts";
import type { StoredQuestion } from "./question-rows.ts";
import { deal, isObjective, mcqOnly } from "./servable.ts";

type Loose = string | number | null | undefined;

/** Deals questions of one year, or of any when none is chosen or the chosen one has no question. */
export function getPracticeQuestions(
  bank: QuestionBank,
  subject: string,
  year?: Loose,
  limit?: Loose,
): StoredQuestion[] {
  const ofSubject = mcqOnly(toSlug(subject));
  const most = readLimit(limit, 40);
  const isAnyYear = !year || year === "Random";
  const ofYear = isAnyYear ? [] : deal(bank, and(ofSubject, eq(questions.year, String(year))), most);
  return ofYear.length > 0 ? ofYear : deal(bank, ofSubject, most);
}

/** For questions that were asked before: as they stand now, where they can still be marked. */
export const getQuestionsById = (bank: QuestionBank, ids: string[]): StoredQuestion[] =>
  bank
    .select()
    .from(questions)
    .where(and(inArray(questions.id, ids), isObjective))
    .all();

/** Newest first; questions without a year come last, so that the counts add up to what can be dealt. */
export function getPracticeYearCounts(bank: QuestionBank, subject: string): YearCount[] {
  const year = sql<string>`coalesce(${questions.year}, '')`;
  return bank
    .select({ year, count: sql<number>`count(*)` })
    .from(questions)
    .where(mcqOnly(toSlug(subject)))
    .groupBy(year)
    .orderBy(desc(year))
    .all();
}

/** The years of all of a subject's questions, written ones too. */
export const getAvailableYears = (bank: QuestionBank, subject: string) =>
  bank
    .selectDistinct({ year: sql<string>`${questions.year}` })
    .from(questions)
    .where(and(eq(questions.subject, toSlug(subject)), isNotNull(questions.year)))
    .orderBy(desc(questions.year))
    .all()
    .map(({ year }) => year);
