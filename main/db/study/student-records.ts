import { eq } from "drizzle-orm";
import type { QuestionBank } from "../connection.ts";
import {
  flashcardProgress,
  flashcards,
  learningEvents,
  studentProfile,
  studentStats,
  testSessions,
} from "../schema.ts";
import { AI_DECK } from "./ai-deck.ts";

/** Forgets the student, so that the next one on this computer begins afresh. The subjects stay. */
export function clearStudentRecords(bank: QuestionBank): true {
  bank.transaction(() => {
    for (const table of [learningEvents, testSessions, flashcardProgress, studentStats, studentProfile]) {
      bank.delete(table).run();
    }
    bank.delete(flashcards).where(eq(flashcards.deckId, AI_DECK)).run();
    bank.insert(studentStats).values({ id: 1 }).run();
    bank.insert(studentProfile).values({ id: 1 }).run();
  });
  return true;
}
