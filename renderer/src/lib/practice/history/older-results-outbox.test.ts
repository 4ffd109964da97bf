import { expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { flushOlderResults } from "./older-results-outbox.ts";

const wait = (...ids: string[]) =>
  stored.olderResultsOutbox.write(ids.map((id) => ({ id, payload: { id } })));
const waiting = () => stored.olderResultsOutbox.read().map(({ id }) => id);

test.each([
  ["that were accepted", 200, []],
  ["that were refused for good", 400, []],
  ["that failed with a server error", 503, ["a", "b"]],
  ["that were sent while signed out", 401, ["a", "b"]],
])("the outbox rightly keeps or drops results %s", async (_case, status, left) => {
  answerRequests(() => [status]);
  wait("a", "b");
  await flushOlderResults();
  expect(waiting()).toEqual(left);
});

test("two calls at once share one upload", async () => {
  wait("a", "b");
  const calls = answerRequests(() => [200]);
  await Promise.all([flushOlderResults(), flushOlderResults()]);
  expect(calls).toHaveLength(2);
});

test("one student's waiting results are never sent under the account of another who signs in", async () => {
  saveSession("token of ada", "", undefined, { id: "ada" });
  wait("a", "b");
  const calls = answerRequests(() => {
    saveSession("token of ben", "", undefined, { id: "ben" });
    return [200];
  });
  await flushOlderResults();
  expect(calls.map(({ body }) => body)).toEqual([{ id: "a" }]);
});
