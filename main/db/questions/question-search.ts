import { and, like, or } from "drizzle-orm";
import type { QuestionBank } from "../connection.ts";
import { readLimit } from "../limit.ts";
import { questions } from "../schema.ts";
import type { BankQuestion } from "./question-rows.ts";
import { deal, mcqOnly } from "./servable.ts";

/** Finds questions with one of the keyword's longer words in their text or explanation. */
export function searchQuestions(
  bank: QuestionBank,
  subject: string,
  keyword?: string | null,
  limit?: string | number | null,
): BankQuestion[] {
  const patterns = termsOf(keyword ?? "").map((term) => `%${term}%`);
  const hits = patterns.flatMap((pattern) => [
    like(questions.questionText, pattern),
    like(questions.explanation, pattern),
  ]);
  const most = readLimit(limit, 20);
  return deal(bank, and(mcqOnly(subject), or(...hits)), most > 900 ? 9999 : most);
}

function termsOf(keyword: string) {
  // SQLite limits the size of a condition, and the beginning of a pasted page is enough to find it.
  const phrase = keyword.trim().slice(0, 2000);
  const words = phrase.split(/\s+/).filter((word) => word.length > 3);
  return words.length > 0 ? words : [phrase || "%"];
}
