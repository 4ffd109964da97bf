import { expect, test, vi } from "vitest";
import { leaveStorageFree, question, result } from "#tests/data.ts";
import { stored } from "~/lib/storage/stored.ts";
import type { TestResult } from "../results.ts";
import { storedQuestionToRow } from "../stored-question.ts";
import { appendTestHistory } from "./history.ts";
import {
  correctMistakes,
  dismissMistake,
  listMistakes,
  type MistakeEntry,
  mistakeCount,
  mistakesBySubject,
  recordMistakes,
  recordPulledMistakes,
  restoreMistake,
} from "./mistake-ledger.ts";

const taken = (day: number, answers: Record<string, number | null>) =>
  result(new Date(Date.UTC(2026, 0, day)).toISOString(), {
    Biology: Object.entries(answers).map(([id, answer]) => question(id, answer, { locked: true })),
  });
const submit = (test: TestResult) => {
  appendTestHistory(test);
  recordMistakes(test);
};
const standing = () => listMistakes().map(({ question, wrongCount }) => [question.id, wrongCount]);

// Creates an empty ledger from the empty history.
const openLedger = () => expect(mistakeCount()).toBe(0);

test("a question stays in the mistake ledger until it is answered right", () => {
  openLedger();
  submit(taken(1, { osmosis: 1, leaf: null, root: 0 }));
  submit(taken(2, { osmosis: 2 }));
  expect(standing()).toEqual([
    ["osmosis", 2],
    ["leaf", 1],
  ]);
  expect(listMistakes()[1]?.question).toMatchObject({ answer: null, locked: false });
  submit(taken(3, { osmosis: 0 }));
  expect(standing()).toEqual([["leaf", 1]]);
});

test("a student who has results starts with a filled ledger, each question as it was answered last", () => {
  appendTestHistory(taken(1, { osmosis: 1, leaf: 0, root: 3 }));
  const second = taken(2, { osmosis: 0, leaf: null });
  submit(second);
  expect(standing()).toEqual([
    ["leaf", 1],
    ["root", 1],
  ]);
  expect(listMistakes()[0]?.lastWrongAt).toBe(second.timestamp);
});

test("questions that were left blank again leave the mistakes as they are", () => {
  openLedger();
  submit(taken(1, { osmosis: 2, leaf: null }));
  const [osmosis, leaf] = listMistakes();
  submit(taken(2, { osmosis: null }));
  submit({ ...taken(3, { osmosis: null, leaf: null, root: 1 }), missedOnly: true });
  expect(listMistakes()).toEqual([expect.objectContaining({ wrongCount: 1 }), osmosis, leaf]);
});

test("another computer gets the same mistakes, also those of results that are stored without questions there", () => {
  openLedger();
  const tests = [
    taken(1, { osmosis: 2, leaf: 1, stem: 1 }),
    taken(2, { osmosis: 1, leaf: null, stem: 0 }),
    taken(3, { root: null }),
  ];
  for (const test of tests) submit(test);
  const here = stored.mistakeLedger.read();
  const history = tests.toReversed().map(({ questions: _dropped, ...scores }) => scores);
  for (const before of [null, {}]) {
    if (before) stored.mistakeLedger.write(before);
    else stored.mistakeLedger.remove();
    recordPulledMistakes(tests, history);
    expect(stored.mistakeLedger.read()).toEqual(here);
  }
});

test("two computers that took turns count each mistake alike, whichever result arrived last", () => {
  const tests = [
    taken(1, { osmosis: 1 }),
    taken(2, { osmosis: 1, leaf: 1 }),
    taken(3, { osmosis: 2, leaf: 0 }),
  ] as const;
  const history = tests.toReversed();
  for (const own of [[0, 2], [1], [1, 2]]) {
    stored.mistakeLedger.write({});
    for (const at of own) recordMistakes(tests[at] as TestResult);
    recordPulledMistakes(
      tests.filter((_, at) => !own.includes(at)),
      history,
    );
    expect(listMistakes()).toMatchObject([{ question: { id: "osmosis", answer: 2 }, wrongCount: 3 }]);
  }
});

test("a corrected question keeps the chosen answer, and leaves the mistakes if that was right all along", async () => {
  openLedger();
  submit(taken(1, { osmosis: 1, leaf: 1, gone: 1 }));
  const today = (id: string, correctAnswer: string, more = {}) =>
    storedQuestionToRow(question(id, null, { correctAnswer, ...more }), "biology");
  const reordered = { options: ["wrong", "worse", "right"] };
  const getQuestionsById = async () => [today("osmosis", "B"), today("leaf", "C", reordered)];
  vi.stubGlobal("vazuzevu", { query: { getQuestionsById } });
  await correctMistakes();
  expect(
    listMistakes().map(({ question }) => [question.id, question.correctAnswer, question.answer]),
  ).toEqual([
    ["leaf", "c", 0],
    ["gone", "a", 1],
  ]);
});

test("a result from another computer changes only questions that were not asked since", () => {
  openLedger();
  submit(taken(5, { settled: 0, open: 1 }));
  const old = taken(1, { settled: 1, open: 0, unknown: 1 });
  recordPulledMistakes([old], [taken(5, { settled: 0, open: 1 }), old]);
  expect(standing()).toEqual([
    ["open", 1],
    ["unknown", 1],
  ]);
});

test("a mistake taken off the list can be put back at its place", () => {
  submit(taken(1, { leaf: 1, osmosis: 1, root: 1 }));
  const before = listMistakes();
  const place = dismissMistake("osmosis");
  expect(listMistakes()).toHaveLength(2);
  restoreMistake(before[1] as MistakeEntry, place);
  expect(listMistakes()).toEqual(before);
  expect(Object.keys(mistakesBySubject())).toEqual(["Biology"]);
});

test("the ledger keeps the 600 latest mistakes, wrong answers before blanks, and fewer when the storage is full", () => {
  openLedger();
  submit(taken(1, { oldest: 1, other: 1 }));
  submit(taken(2, Object.fromEntries(Array.from({ length: 600 }, (_, at) => [`blank${at}`, null]))));
  expect(mistakeCount()).toBe(600);
  expect(standing().slice(-2)).toEqual([
    ["oldest", 1],
    ["other", 1],
  ]);
  const many = Object.fromEntries(Array.from({ length: 599 }, (_, at) => [`q${at}`, 1]));
  submit(taken(2, many));
  submit(taken(3, { newest: 1 }));
  expect(mistakeCount()).toBe(600);
  expect(standing()[0]).toEqual(["newest", 1]);
  expect(standing()).not.toContainEqual(["oldest", 1]);

  leaveStorageFree(0);
  recordMistakes(taken(4, { last: 1, ["long".repeat(100)]: 1 }));
  expect(mistakeCount()).toBe(480);
  expect(standing()).toContainEqual(["last", 1]);
});
