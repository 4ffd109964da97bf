import { expect, test } from "vitest";
import * as z from "zod/mini";
import { attempts } from "#common/api/attempts.ts";
import { question, result } from "#tests/data.ts";
import type { PaperSource } from "../test-session.ts";
import { attemptPayloads } from "./attempt-payloads.ts";

const taken = result("2026-10-05T08:00:00.000Z", {
  "English Language": [
    question("a", 1, { year: "2019", examType: "jamb" }),
    question("b", null),
    question("", 0),
  ],
  Biology: [question("c", 0)],
});
const source = { kind: "paper", examBody: "waec", year: "2021", paper: 1, collectionId: "c1" } as PaperSource;

test("each subject of a result is one attempt; the first carries the whole result", () => {
  const [english, biology] = attemptPayloads(taken);
  expect(english).toEqual({
    id: `${taken.id}-0`,
    subject: "English Language",
    examType: "jamb",
    year: "2019",
    mode: "exam",
    paper: null,
    collectionId: null,
    total: 3,
    correct: 1,
    wrong: 1,
    timeTakenSeconds: 60,
    questionIds: ["a", "b"],
    answers: { a: "B" },
    submittedAt: taken.timestamp,
    platform: "desktop",
    details: { resultId: taken.id, entry: taken },
  });
  expect(biology).toMatchObject({
    id: `${taken.id}-1`,
    examType: null,
    year: null,
    details: { resultId: taken.id },
  });
  expect(biology?.details).not.toHaveProperty("entry");
});

test("the server accepts an attempt in which a sixth option was chosen", () => {
  const [attempt] = attemptPayloads(result("2026-10-05T08:00:00.000Z", { Art: [question("a", 5)] }));
  expect(attempt?.answers).toEqual({ a: "F" });
  expect(z.safeParse(attempts.add.body, attempt)).toMatchObject({ success: true });
});

test("a past paper is sent with its exam body, year and collection", () => {
  const [attempt] = attemptPayloads({ ...taken, mode: "paper", source });
  expect(attempt).toMatchObject({
    mode: "past_paper",
    examType: "waec",
    year: "2021",
    paper: 1,
    collectionId: "c1",
  });
});

test.each([
  ["x9", "0000x9-0"],
  ["lz 4.k2w1q0", "lz4k2w1q0-0"],
])("the result %s gets an id that the server accepts", (id, attemptId) => {
  expect(attemptPayloads({ ...taken, id })[0]?.id).toBe(attemptId);
});

test.each([
  ["study", "practice"],
  ["paper", "practice"],
  ["Daily-Challenge", "daily_challenge"],
  ["mock exam", "mock"],
  ["my mistakes", "mistakes"],
  ["", "practice"],
])("the mode %s is %s on the account", (mode, sent) => {
  expect(attemptPayloads({ ...taken, mode })[0]?.mode).toBe(sent);
});

test("a result that is too large for the account is sent without its questions", () => {
  const drawing = question("a", 0, { image: `data:image/png;base64,${"x".repeat(1_200_000)}` });
  const { questions: _, ...entry } = result("2026-10-05", { Art: [drawing] });
  const [attempt] = attemptPayloads({ ...entry, questions: { art: [drawing] } });
  expect(attempt?.details).toEqual({ resultId: entry.id, entry });
});
