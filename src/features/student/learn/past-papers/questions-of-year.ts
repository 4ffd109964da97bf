import { questionRowToStored } from "~/lib/practice/stored-question.ts";
import { db } from "../../../../core/db/db.ts";
import { askedRowOf } from "../../../../shared/questions/asked-row.ts";

const MOST_QUESTIONS = 60;

/** In printed order. A year without objective questions is dealt from other years, which don't count here. */
export const questionsOfYear = (subject: string, year: string) =>
  db
    .getPracticeQuestions(subject, year, MOST_QUESTIONS)
    .filter((row) => String(row.year) === year)
    .sort((one, other) => one.id.localeCompare(other.id))
    .map((row) => ({
      ...questionRowToStored(askedRowOf(row)),
      // Nothing is marked where the bank doesn't know what is right.
      correctAnswer: row.correct_answer?.toLowerCase() ?? "",
    }));
