import { asc, type SQL, sql } from "drizzle-orm";
import { localDayIso } from "#common/calendar-days.ts";
import type { LearningEvent } from "#common/records.ts";
import type { QuestionBank } from "../connection.ts";
import { safeJson } from "../safe-json.ts";
import { learningEvents } from "../schema.ts";

export interface GradedAnswer {
  id: string;
  studentId?: string;
  itemId?: string;
  skillIds?: string[];
  difficulty?: number;
  correct: boolean | number;
  timestamp?: number;
  responseTimeMs?: number | null;
  chosenOptionId?: string | number | null;
}

/**
 * Adds answers to the log and says how many were given. An answer whose id is there already adds
 * nothing, so whoever is unsure whether a batch arrived sends it again.
 */
export function recordLearningEvents(bank: QuestionBank, answers: GradedAnswer[], now: Date) {
  if (answers.length === 0) return 0;
  const rows = answers.map((answer) => ({
    id: answer.id,
    studentId: answer.studentId || "local",
    itemId: answer.itemId ?? "",
    skillIds: JSON.stringify(answer.skillIds ?? []),
    difficulty: answer.difficulty ?? 0,
    correct: answer.correct ? 1 : 0,
    timestamp: answer.timestamp ?? now.getTime(),
    responseTimeMs: answer.responseTimeMs ?? null,
    chosenOptionId: answer.chosenOptionId == null ? null : String(answer.chosenOptionId),
  }));
  bank.insert(learningEvents).values(rows).onConflictDoNothing().run();
  return answers.length;
}

/** The log from its beginning; of one longer than the limit, the newest events are missing. */
export const getLearningEvents = (bank: QuestionBank, limit = 20_000): LearningEvent[] =>
  storedEvents(bank, undefined, limit).map(({ studentId: _studentId, ...event }) => event);

export const storedEvents = (
  bank: QuestionBank,
  which: SQL | undefined,
  limit = -1,
): (LearningEvent & { studentId: string })[] =>
  bank
    .select()
    .from(learningEvents)
    .where(which)
    .orderBy(asc(learningEvents.timestamp))
    .limit(limit)
    // The pages read tens of thousands of these, and as bare values in half the time.
    .values()
    .map(([id, studentId, itemId, skillIds, difficulty, correct, timestamp, tookMs, option]) => ({
      id,
      studentId,
      itemId,
      skillIds: safeJson<string[]>(skillIds, []),
      difficulty,
      correct: correct !== 0,
      timestamp,
      responseTimeMs: tookMs,
      chosenOptionId: option,
    }));

/** The days on which the student answered anything, as the computer's own calendar has them. */
export function getActivityDates(bank: QuestionBank) {
  // Midnight falls on a quarter of an hour in every time zone, and there are far fewer of these than answers.
  const quarters = bank
    .selectDistinct({ number: sql<number>`${learningEvents.timestamp} / ${sql.raw(String(QUARTER_MS))}` })
    .from(learningEvents)
    .all();
  return [...new Set(quarters.map(({ number }) => localDayIso(new Date(number * QUARTER_MS))))].sort();
}

const QUARTER_MS = 15 * 60_000;
