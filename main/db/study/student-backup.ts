import { eq, getTableColumns, type SQLWrapper, sql } from "drizzle-orm";
import type { SQLiteTable } from "drizzle-orm/sqlite-core";
import { AI_DECK } from "#common/ai-deck.ts";
import type { QuestionBank } from "../connection.ts";
import { writeRows } from "../content/write-rows.ts";
import { fromLegacyRow, toLegacyRow } from "../legacy-rows.ts";
import { isReadableNumber } from "../readable-number.ts";
import { safeJson } from "../safe-json.ts";
import {
  flashcardProgress,
  flashcards,
  learningEvents,
  studentProfile,
  studentStats,
  testSessions,
} from "../schema.ts";
import { getStudentProfile, saveStudentProfile } from "./student-profile.ts";

type Row = Record<string, unknown>;

/** The tables in a backup file, under its names and in its order. Older files lack the last two. */
const tables = {
  test_sessions: testSessions,
  flashcard_progress: flashcardProgress,
  student_stats: studentStats,
  student_profile: studentProfile,
  learning_events: learningEvents,
  flashcards,
};

export type StudentRows = { [Name in keyof typeof tables]?: Row[] };

/** Limits flashcards to the student's own; the others are content. */
const isOwn = (table: SQLiteTable) => (table === flashcards ? eq(flashcards.deckId, AI_DECK) : undefined);

export const readStudentRows = (bank: QuestionBank): StudentRows =>
  Object.fromEntries(
    Object.entries(tables).map(([name, table]) => {
      const rows: Row[] = bank.select().from(table).where(isOwn(table)).all();
      return [name, rows.map((row) => toLegacyRow(table, row))];
    }),
  );

/** Undoes an import: restores the rows that `readStudentRows` returned before it. */
export function putBackStudentRows(bank: QuestionBank, rows: StudentRows) {
  bank.transaction(() => {
    for (const [name, table] of Object.entries(tables)) {
      bank.delete(table).where(isOwn(table)).run();
      replaceRows(bank, table, rows[name as keyof StudentRows]);
    }
  });
}

/**
 * Merges a backup into the stored rows in one transaction: tests and answers are replaced by the backup's, a card
 * keeps its latest review, counters take the larger value, and the profile is only filled if there is none.
 */
export function restoreStudentRows(bank: QuestionBank, saved: StudentRows, now: Date) {
  const rows = withReadableNumbers(saved);
  bank.transaction(() => {
    replaceRows(bank, testSessions, rows.test_sessions);
    replaceRows(bank, learningEvents, rows.learning_events);
    replaceRows(
      bank,
      flashcards,
      rows.flashcards?.filter((card) => card.deck_id === AI_DECK),
    );
    replaceRows(bank, flashcardProgress, unlessReviewedSince(bank, rows.flashcard_progress));
    const [stats] = rows.student_stats ?? [];
    if (stats) raiseStats(bank, stats);
    const [profile] = rows.student_profile ?? [];
    if (profile?.grade_level && !getStudentProfile(bank).gradeLevel) fillProfile(bank, profile, now);
  });
}

/** Replaces numbers that Node.js couldn't read back, so that their rows stay readable. */
const withReadableNumbers = (saved: StudentRows): StudentRows =>
  Object.fromEntries(
    Object.entries(tables).map(([name, table]) => {
      const whole = Object.values(getTableColumns(table)).filter(
        ({ columnType }) => columnType === "SQLiteInteger",
      );
      const repairs = (row: Row) =>
        whole
          .filter((column) => !isReadableNumber(row[column.name]))
          .map((column) => [column.name, column.notNull ? 0 : null]);
      const rows = saved[name as keyof StudentRows];
      return [name, rows?.map((row) => ({ ...row, ...Object.fromEntries(repairs(row)) }))];
    }),
  );

const replaceRows = (bank: QuestionBank, table: SQLiteTable, rows: Row[] = []) =>
  writeRows(
    bank,
    table,
    rows.map((row) => fromLegacyRow(table, row)),
  );

function unlessReviewedSince(bank: QuestionBank, rows: Row[] = []) {
  const here = bank.select().from(flashcardProgress).all();
  const reviewedAt = new Map(here.map((card) => [card.flashcardId, card.lastReviewed ?? ""]));
  return rows.filter(
    (row) => String(row.last_reviewed ?? "") >= (reviewedAt.get(String(row.flashcard_id)) ?? ""),
  );
}

function raiseStats(bank: QuestionBank, saved: Row) {
  const larger = (here: SQLWrapper, there: unknown) =>
    sql`max(coalesce(${here}, 0), coalesce(${there ?? null}, 0))`;
  bank
    .update(studentStats)
    .set({
      streak: larger(studentStats.streak, saved.streak),
      questionsSolved: larger(studentStats.questionsSolved, saved.questions_solved),
      accuracy: larger(studentStats.accuracy, saved.accuracy),
    })
    .run();
}

function fillProfile(bank: QuestionBank, saved: Row, now: Date) {
  const profile = fromLegacyRow(studentProfile, saved) as typeof studentProfile.$inferSelect;
  const { gradeLevel, examTrack, examTypes, examDate, department } = profile;
  const patch = {
    gradeLevel,
    examTrack: examTrack === 1,
    examTypes: safeJson(examTypes, []),
    examDate,
    department,
  };
  saveStudentProfile(bank, patch, now);
}
