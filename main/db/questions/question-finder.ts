import { and, eq, like, or, type SQL, sql } from "drizzle-orm";
import type { QuestionHit } from "#common/records.ts";
import { toSlug } from "#common/slugs.ts";
import type { QuestionBank } from "../connection.ts";
import { questions } from "../schema.ts";
import { attachGroups } from "./question-rows.ts";
import { MCQ_ONLY } from "./servable.ts";
import { dropIndex, indexedSlugs, indexWords, wordQuery } from "./word-index.ts";

type Joint = "AND" | "OR";

const MAX_HITS = 12;
const MAX_PER_SUBJECT = 5;
/** More words than these, as in a pasted page, are ignored. */
const MAX_WORDS = 10;

/** Finds a few questions with all typed words or, if there are none, with any of them; in the subjects' order. */
export function findQuestions(bank: QuestionBank, subjects: string[], text: string): QuestionHit[] {
  const words = wordsOf(text);
  if (words.length === 0) return [];
  void indexWords(bank, subjects.map(toSlug));
  const search = (indexed: Set<string>) => {
    const hits = findAmong(bank, subjects, words, "AND", indexed);
    return hits.length > 0 || words.length === 1 ? hits : findAmong(bank, subjects, words, "OR", indexed);
  };
  try {
    return search(indexedSlugs(bank));
  } catch {
    dropIndex(bank);
    return search(new Set());
  }
}

/** Short words are in nearly every question, so they are used only if there are no longer ones. */
function wordsOf(text: string) {
  const words = text.match(/[\p{L}\p{M}\p{N}]+/gu) ?? [];
  const longer = words.filter((word) => word.length > 2);
  return (longer.length > 0 ? longer : words).slice(0, MAX_WORDS);
}

function findAmong(
  bank: QuestionBank,
  subjects: string[],
  words: string[],
  joint: Joint,
  indexed: Set<string>,
) {
  const byTexts = readWhere(bank, inTexts(words, joint));
  const byIndex = indexed.size > 0 ? readWhere(bank, IN_INDEX) : byTexts;
  const hits: QuestionHit[] = [];
  for (const subject of subjects) {
    const slug = toSlug(subject);
    const limit = Math.min(MAX_PER_SUBJECT, MAX_HITS - hits.length);
    const found = indexed.has(slug)
      ? byIndex.all({ slug, limit, query: wordQuery(slug, words, joint) })
      : byTexts.all({ slug, limit });
    hits.push(...attachGroups(bank, found).map((question) => ({ subject, question })));
    if (hits.length === MAX_HITS) break;
  }
  return hits;
}

/** The word condition comes first because it excludes most questions. */
const readWhere = (bank: QuestionBank, holdsWords: SQL | undefined) =>
  bank
    .select()
    .from(questions)
    .where(and(eq(questions.subject, sql.placeholder("slug")), holdsWords, MCQ_ONLY))
    .limit(sql.placeholder("limit"))
    .prepare();

const IN_INDEX = sql`questions.rowid IN (
  SELECT rowid
  FROM question_words
  WHERE question_words MATCH ${sql.placeholder("query")}
)`;

function inTexts(words: string[], joint: Joint) {
  const conditions = words.map((word) =>
    or(like(questions.questionText, `%${word}%`), like(questions.explanation, `%${word}%`)),
  );
  return joint === "AND" ? and(...conditions) : or(...conditions);
}
