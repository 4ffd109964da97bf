import { expect, test } from "vitest";
import { answerRequests, disconnect, NETWORK_TEXT } from "#tests/server.ts";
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
  const calls = answerWith();
  await flushShares();
  await flushShares();
  expect(calls.map(({ path, body }) => [path, body])).toEqual([["/community/app/milestones", claim]]);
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
