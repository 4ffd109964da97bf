import { expect, test } from "vitest";
import { attempts } from "#common/api/attempts.ts";
import { circleMe } from "#common/api/community.ts";
import { question, result } from "#tests/data.ts";
import { answerRequests, disconnect, NETWORK_TEXT } from "#tests/server.ts";
import { attemptPayloads } from "../practice/history/attempt-payloads.ts";
import { flushAttempts, queueAttempt } from "../practice/history/attempt-upload.ts";
import { saveSession } from "../session/session.ts";
import { whoseIs } from "../storage/storage.ts";
import { stored } from "../storage/stored.ts";
import { flushShares, share, sharedKeys } from "./milestone-shares.ts";

const claim = { type: "questions", n: 100, showScore: false } as const;
const waiting = () => stored.circleOutbox.read().map(({ key }) => key);
const answerWith = (...statuses: number[]) =>
  answerRequests(() => [statuses.shift() ?? 200, { error: "No." }]);

test("a milestone shared offline is sent once when the connection returns", async () => {
  answerRequests(() => NETWORK_TEXT);
  expect(await share("a", claim)).toBe("queued");
  disconnect();
  await flushShares();
  expect([waiting(), sharedKeys()]).toEqual([["a"], ["a"]]);
  // Earlier versions discard shares without this number.
  expect(stored.circleOutbox.read()).toMatchObject([{ tries: 0 }]);
  const calls = answerWith();
  await flushShares();
  await flushShares();
  expect(calls.map(({ path, body }) => [path, body])).toEqual([["/community/app/milestones", claim]]);
});

test.each(["the one it is about", "any, for a count of questions"])(
  "a milestone is sent after its result: %s",
  async (kind) => {
    saveSession("token", undefined, undefined, { id: "ada" });
    const finished = result("2026-05-13", { Biology: [question("b", 0)] });
    const [attempt] = attemptPayloads(finished);
    queueAttempt(finished);
    await flushAttempts();
    const about = kind.startsWith("any")
      ? claim
      : ({ type: "paper_done", attemptId: attempt?.id, showScore: true } as const);
    expect(await share("a", about)).toBe("held");
    await flushShares();
    const calls = answerWith();
    await flushShares();
    expect(waiting()).toEqual([]);
    expect(calls.map(({ path }) => path)).toEqual([attempts.add.path, circleMe.shareMilestone.path]);
  },
);

test("a milestone shared offline is offered again if the student must join Circle first", async () => {
  disconnect();
  expect(await share("a", claim)).toBe("queued");
  answerRequests(() => [403, { code: "ONBOARDING", error: "Join Circle first." }]);
  await flushShares();
  expect([waiting(), sharedKeys()]).toEqual([[], []]);
});

test("a share that was sent successfully isn't sent again", async () => {
  const calls = answerWith();
  expect(await share("a", claim)).toBe("sent");
  await flushShares();
  expect([calls.length, sharedKeys()]).toEqual([1, ["a"]]);
});

test.each([400, 401, 403])(
  "what the server refuses with %i is said and can be offered again",
  async (status) => {
    answerWith(status);
    await expect(share("a", claim)).rejects.toMatchObject({ status });
    expect([waiting(), sharedKeys()]).toEqual([[], []]);
  },
);

test("a retry drops only what the server refuses, however often it fails", async () => {
  for (const key of ["refused", "busy", "last"]) await share(key, claim);
  answerWith(403, 503, 200);
  await flushShares();
  expect(waiting()).toEqual(["busy"]);
  answerRequests(() => [500]);
  for (let day = 0; day < 12; day++) await flushShares();
  disconnect();
  await flushShares();
  expect(waiting()).toEqual(["busy"]);
});

test("waiting shares, shared milestones and read posts are stored per student", () => {
  const rows = [stored.circleOutbox, stored.circleShared, stored.circleHome, stored.circleDraft];
  expect(rows.map(({ key }) => whoseIs(key))).toEqual(Array(4).fill("student"));
});
