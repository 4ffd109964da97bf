import { and, asc, count, eq, isNull, ne, type SQL, sql } from "drizzle-orm";
import type { QuestionBank } from "../connection.ts";
import { questions } from "../schema.ts";
import { examCol, paperCol } from "./papers.ts";
import type { BankQuestion } from "./question-rows.ts";
import { deal, mcqOnly } from "./servable.ts";

export interface Opened {
  collectionId?: string | null;
  examBody?: string | null;
  year?: string | number | null;
  paper?: number | null;
  /** English only: without novels, with the paper's own, or with the novel that is set now. */
  novel?: "none" | "year" | "lekki" | null;
}

/** The current set novel, which has a package of its own like a subject. */
const SET_NOVEL = "lekki-headmaster";

/** An objective paper in its fixed order. Content without collections gives all questions of that year and paper. */
export function getCollectionQuestions(bank: QuestionBank, subject: string, opened: Opened): BankQuestion[] {
  const novel = subject === "english-language" ? (opened.novel ?? "none") : null;
  const paper = opened.collectionId
    ? eq(questions.collectionId, opened.collectionId)
    : and(isOfSitting(opened), isNull(questions.collectionId), eq(paperCol, opened.paper || 1));
  const printed = bank
    .select()
    .from(questions)
    .where(
      and(
        mcqOnly(subject, { keepNovel: novel === "year" }),
        paper,
        novel === "none" || novel === "lekki" ? eq(novelCol, "") : undefined,
      ),
    )
    .orderBy(
      sql`coalesce(${questions.collectionPosition}, ${questions.questionNumber}, 999999)`,
      asc(questions.id),
    )
    .all();
  if (novel !== "lekki") return printed;
  const replaced = opened.collectionId ? paper : isOfSitting(opened);
  return [...printed, ...deal(bank, mcqOnly(SET_NOVEL), novelQuestionsDue(bank, subject, replaced))];
}

const novelCol = sql`coalesce(${questions.novelTitle}, '')`;

const isOfSitting = ({ examBody, year }: Opened) =>
  and(
    eq(examCol, (examBody ?? "").toLowerCase()),
    // Without a year there is no paper to find.
    year ? eq(questions.year, String(year)) : sql`false`,
  );

/** As many as the paper had on its own novel, up to the number in a real paper. */
function novelQuestionsDue(bank: QuestionBank, slug: string, paper: SQL | undefined) {
  const printed = bank
    .select({ count: count() })
    .from(questions)
    .where(and(eq(questions.subject, slug), ne(novelCol, ""), paper))
    .get();
  return Math.min(20, Math.max(10, printed?.count ?? 0));
}
