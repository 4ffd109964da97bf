import { expect, test, vi } from "vitest";
import { leaveStorageFree, question, result } from "#tests/data.ts";
import { stored } from "~/lib/storage/stored.ts";
import { appendTestHistory, getLastTestResult, getTestHistory, keepNewest } from "./history.ts";

const dayOf = (at: number) => new Date(Date.UTC(2026, 0, 1 + at)).toISOString();
const taken = (at: number, size = 1) =>
  result(dayOf(at), { Biology: [question("q", 0, { explanation: "x".repeat(size) })] });

test("the history keeps the fifty newest results", () => {
  for (let at = 0; at <= 50; at++) expect(appendTestHistory(taken(at))).toBe(true);
  const days = getTestHistory().map(({ timestamp }) => timestamp);
  expect([days.length, days[0], days.at(-1)]).toEqual([50, dayOf(50), dayOf(1)]);
  expect(getLastTestResult()).toEqual(taken(50));
});

test("an empty question in a stored result is left out, and the rest of it can be read", () => {
  const sound = taken(0);
  const damaged = {
    ...sound,
    questions: { biology: [null, ...(sound.questions?.biology ?? [])], art: null },
  };
  localStorage.setItem(stored.testHistory.key, JSON.stringify([damaged]));
  localStorage.setItem(stored.lastTestResult.key, JSON.stringify(damaged));
  const readable = { ...sound, questions: { ...sound.questions, art: [] } };
  expect([getLastTestResult(), getTestHistory()]).toEqual([readable, [readable]]);
});

test("a full storage drops the oldest results, never the test just taken", () => {
  for (let at = 0; at < 5; at++) appendTestHistory(taken(at, 10_000));
  leaveStorageFree(3000);
  expect(appendTestHistory(taken(5, 12_000))).toBe(true);
  expect(getTestHistory().map(({ timestamp }) => timestamp)).toEqual([5, 4, 3, 2].map(dayOf));
});

test("long results leave room for all other work, and are written once however many don't fit", () => {
  const write = vi.spyOn(Storage.prototype, "setItem");
  expect(keepNewest(Array.from({ length: 50 }, (_, at) => taken(50 - at, 100_000)))).toBe(true);
  expect(write).toHaveBeenCalledOnce();
  const days = getTestHistory().map(({ timestamp }) => timestamp);
  expect([days.length, days[0]]).toEqual([34, dayOf(50)]);
});

test("the latest result is never an older one, even if only one copy fits", () => {
  appendTestHistory(taken(0, 10_000));
  leaveStorageFree(0);
  expect(appendTestHistory(taken(1, 15_000))).toBe(true);
  expect([getLastTestResult(), getTestHistory()]).toEqual([taken(1, 15_000), [taken(1, 15_000)]]);
  expect(appendTestHistory(taken(2, 100_000))).toBe(false);
});
