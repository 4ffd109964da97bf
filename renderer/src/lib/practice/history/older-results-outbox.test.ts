import { expect, test } from "vitest";
import { answerRequests, NETWORK_TEXT } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { flushOlderResults } from "./older-results-outbox.ts";

const wait = (attempts: number, ...ids: string[]) =>
  stored.olderResultsOutbox.write(ids.map((id) => ({ id, payload: { id }, attempts })));
const waiting = () => stored.olderResultsOutbox.read().map(({ id, attempts }) => `${id}${attempts}`);

test.each([
  ["that were accepted", 200, 0, []],
  ["that were refused for good", 400, 0, []],
  ["that failed with a server error", 503, 0, ["a1", "b1"]],
  ["that failed for the twelfth time", 503, 11, []],
  ["that were sent while signed out", 401, 0, ["a0", "b0"]],
])("the outbox rightly keeps or drops results %s", async (_case, status, attempts, left) => {
  answerRequests(() => [status]);
  wait(attempts, "a", "b");
  await flushOlderResults();
  expect(waiting()).toEqual(left);
});

test("being offline stops the upload without counting as a try, and two calls at once share one upload", async () => {
  wait(11, "a", "b");
  await Promise.all([flushOlderResults(), flushOlderResults()]);
  expect(waiting()).toEqual(["a11", "b11"]);
  answerRequests(() => NETWORK_TEXT);
  await flushOlderResults();
  expect(waiting()).toEqual(["a11", "b11"]);
});

test("one student's waiting results are never sent under the account of another who signs in", async () => {
  saveSession("token of ada", "", undefined, { id: "ada" });
  wait(0, "a", "b");
  const calls = answerRequests(() => {
    saveSession("token of ben", "", undefined, { id: "ben" });
    return [200];
  });
  await flushOlderResults();
  expect(calls.map(({ body }) => body)).toEqual([{ id: "a" }]);
});
