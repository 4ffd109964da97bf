import { beforeEach, expect, test, vi } from "vitest";
import { progressAfter } from "#common/leitner.ts";
import { openQuestionBank, type QuestionBank } from "../connection.ts";
import { flashcards } from "../schema.ts";
import { restoreFlashcardProgress, updateFlashcardProgress } from "./flashcard-progress.ts";
import {
  countDueFlashcards,
  getFlashcardBoxCounts,
  insertGeneratedFlashcards,
  listFlashcardDecks,
  listFlashcardsBySubject,
} from "./flashcards.ts";
import { legacyStudyQueries } from "./legacy-study-queries.ts";

const monday = new Date("2026-10-05T21:00:00.000Z");
const tuesday = new Date("2026-10-06T21:00:00.000Z");

let bank: QuestionBank;
beforeEach(() => {
  bank = openQuestionBank(":memory:");
  const card = { subject: "biology", front: "Osmosis?", back: "Water through a membrane" };
  bank
    .insert(flashcards)
    .values([
      { ...card, id: "a", deckId: null, tags: '["cells"]' },
      { ...card, id: "b", deckId: "", tags: "damaged" },
      { ...card, id: "c", deckId: "year-2-revision" },
    ])
    .run();
});

test.each([
  ["a forgotten card comes back after a day", 1, 1, "2026-10-06T21:00:00.000Z"],
  ["a known card waits longer", 3, 3, "2026-10-12T21:00:00.000Z"],
  ["a card known once more in the last box waits a month", 6, 5, "2026-11-04T21:00:00.000Z"],
  ["no card leaves the boxes downwards", -2, 1, "2026-10-06T21:00:00.000Z"],
  ["half a box is none", 2.7, 2, "2026-10-08T21:00:00.000Z"],
])("%s", (_behaviour, gradedInto, box, nextReview) => {
  expect(progressAfter(gradedInto, monday)).toMatchObject({ box, nextReview });
});

test("undoing a grade restores the card's due date", () => {
  const [never] = listFlashcardsBySubject(bank, "biology");
  updateFlashcardProgress(bank, "a", 1, monday);
  const [before] = listFlashcardsBySubject(bank, "biology");
  updateFlashcardProgress(bank, "a", 2, tuesday);
  const snapshot = before && { ...before };
  expect(restoreFlashcardProgress(bank, "a", snapshot ?? null)).toBe(1);
  expect(listFlashcardsBySubject(bank, "biology")[0]).toEqual(before);

  expect(restoreFlashcardProgress(bank, "a", { box: null, lastReviewed: null, nextReview: null })).toBeNull();
  expect(listFlashcardsBySubject(bank, "biology")[0]).toEqual(never);
});

test("decks and boxes count their cards and those that are due", () => {
  updateFlashcardProgress(bank, "a", 1, monday);
  updateFlashcardProgress(bank, "c", 2, monday);
  expect(listFlashcardDecks(bank, "biology", monday)).toEqual([
    { deckId: "general", label: "General", total: 2, due: 1 },
    { deckId: "year-2-revision", label: "Year 2 Revision", total: 1, due: 0 },
  ]);
  // Due exactly at its next review time.
  expect(countDueFlashcards(bank, "biology", tuesday)).toBe(2);
  expect(getFlashcardBoxCounts(bank, "biology", tuesday)).toEqual([
    { box: 1, total: 2, due: 2 },
    { box: 2, total: 1, due: 0 },
    { box: 3, total: 0, due: 0 },
    { box: 4, total: 0, due: 0 },
    { box: 5, total: 0, due: 0 },
  ]);
});

test("a card that was graded while the clock was ahead is due, unless the clock is behind now", () => {
  for (const card of ["a", "b", "c"]) updateFlashcardProgress(bank, card, 5, tuesday);
  expect(countDueFlashcards(bank, "biology", tuesday)).toBe(0);
  expect(countDueFlashcards(bank, "biology", monday)).toBe(3);
  vi.stubGlobal("BUILT_AT", tuesday.getTime());
  expect(countDueFlashcards(bank, "biology", monday)).toBe(0);
  vi.unstubAllGlobals();
});

test("a deck lists all its cards, even one with damaged tags", () => {
  const general = listFlashcardsBySubject(bank, "biology", "general");
  expect(general.map(({ id, tags }) => [id, tags])).toEqual([
    ["a", ["cells"]],
    ["b", []],
  ]);
  expect(legacyStudyQueries.getFlashcards(bank, "biology", "year-2-revision")).toEqual([
    {
      id: "c",
      subject: "biology",
      deck_id: "year-2-revision",
      front: "Osmosis?",
      back: "Water through a membrane",
      tags: null,
      box: 1,
      last_reviewed: null,
      next_review: null,
    },
  ]);
});

test("cards that the student had made form a deck of their own", () => {
  const cards = [
    { front: "Mitosis?", back: "Division" },
    { front: "ATP?", back: "Energy", tags: ["cells"] },
    { front: "RNA?", back: "Copy", tags: [] },
  ];
  expect(insertGeneratedFlashcards(bank, "biology", cards, monday)).toBe(3);
  expect(insertGeneratedFlashcards(bank, "biology", [], monday)).toBe(0);
  const made = listFlashcardsBySubject(bank, "biology", "ai-generated");
  expect(made.map(({ front, tags }) => [front, tags]).sort()).toEqual([
    ["ATP?", ["cells"]],
    ["Mitosis?", ["ai"]],
    ["RNA?", ["ai"]],
  ]);
  // The legacy pages use two field spellings, and send a card again to change it.
  legacyStudyQueries.insertGeneratedFlashcards(bank, "biology", [{ id: 7, q: "DNA?", a: "Code" }]);
  legacyStudyQueries.insertGeneratedFlashcards(bank, "biology", [{ id: 7, front: "DNA?", back: "Genes" }]);
  expect(listFlashcardsBySubject(bank, "biology", "ai-generated")[0]).toMatchObject({
    id: "7",
    back: "Genes",
  });
});
