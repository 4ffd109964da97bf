import { beforeEach, expect, test, vi } from "vitest";
import { openQuestionBank, type QuestionBank } from "../connection.ts";
import { flashcards, studentProfile } from "../schema.ts";
import { restoreFlashcardProgress, updateFlashcardProgress } from "./flashcard-progress.ts";
import { countDueFlashcards, insertGeneratedFlashcards } from "./flashcards.ts";
import { getActivityDates, getLearningEvents, recordLearningEvents } from "./learning-events.ts";
import { legacyStudyQueries } from "./legacy-study-queries.ts";
import { getStudentProfile, saveStudentProfile } from "./student-profile.ts";
import {
  allStudentRows,
  exchangeStudentRows,
  uncopiedStudentRows,
  watchStudentRows,
} from "./student-rows.ts";
import { listTestSessions, saveTestSession } from "./test-sessions.ts";

const now = new Date("2026-10-05T21:00:00.000Z");

let bank: QuestionBank;
beforeEach(() => {
  bank = openQuestionBank(":memory:");
});

test("an answer that arrives twice counts once, as it was first given", () => {
  const first = { id: "e1", itemId: "q1", skillIds: ["cells"], correct: true, timestamp: 5 };
  expect(recordLearningEvents(bank, [first, { id: "e2", correct: false }], now)).toBe(2);
  expect(recordLearningEvents(bank, [{ ...first, correct: false }], now)).toBe(1);
  const nothingElse = { difficulty: 0, responseTimeMs: null, chosenOptionId: null };
  expect(getLearningEvents(bank)).toEqual([
    { ...first, ...nothingElse },
    { id: "e2", itemId: "", skillIds: [], correct: false, timestamp: now.getTime(), ...nothingElse },
  ]);
  expect(getLearningEvents(bank, 1).map(({ id }) => id)).toEqual(["e1"]);
});

test("the legacy pages read one student's answers", () => {
  const answer = { itemId: "q1", difficulty: 0, correct: 1, timestamp: 5 };
  legacyStudyQueries.saveLearningEvent(bank, { ...answer, id: "e1", studentId: "ada", chosenOptionId: 2 });
  recordLearningEvents(bank, [{ id: "e2", correct: true }], now);
  expect(legacyStudyQueries.getLearningEvents(bank, "ada")).toEqual([
    { ...answer, id: "e1", studentId: "ada", skillIds: [], correct: true, chosenOptionId: "2" },
  ]);
  expect(legacyStudyQueries.getLearningEvents(bank, null)).toHaveLength(2);
});

test("days of activity are local days, not UTC days", () => {
  vi.stubEnv("TZ", "Africa/Lagos");
  const at = (time: string) => ({ id: time, correct: true, timestamp: Date.parse(time) });
  const answers = ["2026-10-05T23:30:00Z", "2026-10-05T08:00:00Z", "2026-10-05T09:00:00Z"].map(at);
  recordLearningEvents(bank, answers, now);
  expect(getActivityDates(bank)).toEqual(["2026-10-05", "2026-10-06"]);
  vi.unstubAllEnvs();
});

test("a test that is saved again keeps its subject and its start", () => {
  const session = { id: "t", subject: "Biology", score: 3, total: 5, startedAt: "2026-10-05", endedAt: "" };
  saveTestSession(bank, session);
  const again = { ...session, subject: "Physics", startedAt: "2026-10-06", score: 4, answers: { q1: "b" } };
  expect(saveTestSession(bank, again)).toBe("t");
  expect(listTestSessions(bank)).toEqual([{ ...session, examType: null, score: 4, answers: { q1: "b" } }]);
});

test("saving one field of the profile keeps the others, and null clears one", () => {
  const track = { examType: "JAMB", examDate: "2027-04-20", subjects: ["Biology"] };
  const whole = { gradeLevel: "SS3", examTrack: true, examTypes: ["JAMB"], examDate: "2027-04-20" };
  saveStudentProfile(bank, { ...whole, examTracks: [track] }, now);
  expect(saveStudentProfile(bank, { department: "Science", examDate: null }, now)).toEqual({
    ...whole,
    examDate: null,
    examTracks: [track],
    department: "Science",
  });
  legacyStudyQueries.saveStudentProfile(bank, { examTypes: null, examTracks: null });
  expect(bank.select().from(studentProfile).get()).toMatchObject({ examTypes: "[]", examTracks: "[]" });
});

test("exam names from an earlier version are read as exam tracks with their common date", () => {
  bank.update(studentProfile).set({ examTypes: '["JAMB","WAEC"]', examDate: "2027-04-20" }).run();
  const stored = bank.select().from(studentProfile).all();
  expect(getStudentProfile(bank).examTracks).toEqual([
    { examType: "JAMB", examDate: "2027-04-20", subjects: [] },
    { examType: "WAEC", examDate: "2027-04-20", subjects: [] },
  ]);
  expect(bank.select().from(studentProfile).all()).toEqual(stored);
});

test("an empty profile is filled once from the legacy pages' own copy", () => {
  const kept = { department: "Science", examType: "WAEC" };
  expect(legacyStudyQueries.getStudentProfile(bank, null).examTrack).toBe(false);
  const filled = legacyStudyQueries.getStudentProfile(bank, kept);
  expect(filled).toMatchObject({ department: "Science", examTypes: ["WAEC"], examTrack: true });
  expect(legacyStudyQueries.getStudentProfile(bank, { department: "Arts" })).toEqual(filled);
});

test("another student's data replaces the first one's and back again, while the subjects stay", () => {
  const card = { id: "a", subject: "biology", front: "Osmosis?", back: "Water", deckId: "" };
  bank.insert(flashcards).values(card).run();
  const onChange = vi.fn();
  watchStudentRows(bank, onChange);
  const ofNobody = [...allStudentRows(bank)];
  insertGeneratedFlashcards(bank, "biology", [{ front: "My card", back: "My answer" }], now);
  updateFlashcardProgress(bank, "a", 2, now);
  updateFlashcardProgress(bank, "a", 5, now);
  recordLearningEvents(bank, [{ id: "e/1", correct: true, difficulty: 0.5 }], now);
  saveTestSession(bank, { id: "t", subject: "x", score: 1, total: 1, startedAt: "", endedAt: "" });
  saveStudentProfile(bank, { gradeLevel: "SS3" }, now);
  expect(onChange).toHaveBeenCalled();
  const changed = uncopiedStudentRows(bank);
  expect(changed).toHaveLength(5);

  const all = [...allStudentRows(bank)];
  expect(all).toEqual(expect.arrayContaining(changed));
  const asTexts = (rows: typeof all) => rows.map(({ name, text }): [string, string] => [name, text]);
  exchangeStudentRows(bank, []);
  expect([...allStudentRows(bank)]).toEqual(ofNobody);
  expect([countDueFlashcards(bank, "biology", now), uncopiedStudentRows(bank)]).toEqual([1, []]);
  exchangeStudentRows(bank, asTexts(all));
  expect([...allStudentRows(bank)]).toEqual(all);

  // Changes after the exchange are tracked again.
  restoreFlashcardProgress(bank, "a", null);
  expect(uncopiedStudentRows(bank)).toEqual([{ name: "flashcard_progress/a", text: null }]);
});
