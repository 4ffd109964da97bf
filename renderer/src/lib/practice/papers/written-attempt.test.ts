import { expect, test } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { attemptKey, countAttempted, countSelfMarked, loadAttempt, saveAttempt } from "./written-attempt.ts";

const key = attemptKey("English  Language", "WAEC", "2019", 3);

test("a written attempt opens, whatever part of it is damaged", () => {
  expect(key).toBe("theory_attempt_english-language_waec_2019_p3");
  const answers = { q1: "Force is mass times acceleration.", q2: " \n " };
  const { attempt } = saveAttempt(key, { ...loadAttempt(key), answers, selfMarked: { q1: true, q2: false } });
  expect(loadAttempt(key)).toEqual(attempt);
  expect([countAttempted(attempt), countSelfMarked(attempt)]).toEqual([1, 1]);

  localStorage.setItem(key, JSON.stringify({ answers: { ...answers, q3: null }, revealed: "q1" }));
  expect(loadAttempt(key)).toEqual({ answers, selfMarked: {}, revealed: [], updatedAt: "" });
  localStorage.setItem(key, "{");
  expect(loadAttempt(key).answers).toEqual({});
});

test("a full storage is reported, and the page keeps the answers", () => {
  leaveStorageFree(10);
  const saved = saveAttempt(key, { ...loadAttempt(key), answers: { q1: "An answer" } });
  expect(saved).toMatchObject({ isStored: false, attempt: { answers: { q1: "An answer" } } });
});
