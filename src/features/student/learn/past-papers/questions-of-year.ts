import { questionRowToStored } from "~/lib/practice/stored-question.ts";
import { db } from "../../../../core/db/db.ts";
import { askedRowOf } from "../../../../shared/questions/asked-row.ts";

const MAX_QUESTIONS = 60;

/**
 * Returns the year's questions in printed order. If the year has no objective questions, the question bank returns
 * those of other years, which are left out here.
 */
export const questionsOfYear = (subject: string, year: string) =>
  db
    .getPracticeQuestions(subject, year, MAX_QUESTIONS)
    .filter((row) => String(row.year) === year)
    .sort((one, other) => one.id.localeCompare(other.id))
    .map((row) => ({
      ...questionRowToStored(askedRowOf(row)),
      // An empty string marks no option as right. The question bank doesn't know every answer.
      correctAnswer: row.correct_answer?.toLowerCase() ?? "",
    }));
