import { expect, test } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { ALL_CARDS, boxTotals, cardsIn, DUE_CARDS, MY_CARDS, withOwnDeck } from "./decks.ts";
import { addOwnCard, moveOwnCard } from "./own-cards.ts";

const now = new Date("2026-10-05T21:00:00.000Z");
const row = (id: string, nextReview: string | null) => ({
  id,
  subject: "biology",
  deckId: "cells",
  front: id,
  back: id,
  tags: [],
  box: 2,
  lastReviewed: nextReview,
  nextReview,
});
const AHEAD = "graded while the clock was ahead";
const rows = [
  row("due", "2026-10-05T21:00:00.000Z"),
  row("later", "2026-10-05T21:00:00.001Z"),
  row("never seen", null),
  row(AHEAD, "2026-11-04T21:00:00.001Z"),
];
const own = [{ q: "mine", a: "mine", box: 4 }];

test.each([
  ["every card, own ones last", ALL_CARDS, ["due", "later", "never seen", AHEAD, "mine"]],
  ["what is due; own cards never are", DUE_CARDS, ["due", "never seen", AHEAD]],
  ["own cards", MY_CARDS, ["mine"]],
  ["a deck as it is", "cells", ["due", "later", "never seen", AHEAD]],
])("%s", (_case, deck, questions) => {
  expect(cardsIn(deck, rows, own, now).map(({ q }) => q)).toEqual(questions);
});

test("own cards are a deck of their own and count as being learnt", () => {
  const counts = [1, 2, 3, 4, 5].map((box) => ({ box, total: box, due: 0 }));
  expect(boxTotals(counts, own)).toEqual([2, 2, 3, 4, 5]);
  expect(boxTotals([], own)).toEqual([1, 0, 0, 0, 0]);
  expect(withOwnDeck([], own)).toEqual([{ deckId: MY_CARDS, label: "My Cards", total: 1, due: 0 }]);
  expect(withOwnDeck([], [])).toEqual([]);
});

test("own cards are added at the end, and the first of two equal ones moves", () => {
  for (const at of [1, 2]) addOwnCard("Biology", "ATP?", "Energy", at);
  moveOwnCard("Biology", { q: "ATP?", a: "Energy" }, 3);
  moveOwnCard("Biology", { q: "ATP?", a: "Power" }, 5);
  expect(JSON.parse(localStorage.getItem("vazuzevu_flashcards_Biology") ?? "")).toEqual([
    { id: "local-1", q: "ATP?", a: "Energy", box: 3 },
    { id: "local-2", q: "ATP?", a: "Energy", box: 1 },
  ]);
  leaveStorageFree(10);
  expect(() => addOwnCard("Biology", "DNA?", "Code")).toThrow();
});
