import { expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { flushResults } from "./results-outbox.ts";

const wait = (attempts: number, ...ids: string[]) =>
  stored.resultsOutbox.write(ids.map((id) => ({ id, payload: { id }, attempts })));
const waiting = () => stored.resultsOutbox.read().map(({ id, attempts }) => `${id}${attempts}`);

test.each([
  ["taken", 200, 0, []],
  ["refused for good", 400, 0, []],
  ["met by a server in trouble", 503, 0, ["a1", "b1"]],
  ["met by it for the twelfth time", 503, 11, []],
  ["sent while signed out", 401, 0, ["a0", "b0"]],
])("results %s", async (_case, status, attempts, left) => {
  answerRequests(() => [status]);
  wait(attempts, "a", "b");
  await flushResults();
  expect(waiting()).toEqual(left);
});

test("without a connection one try is enough and costs nothing, and two calls at once make one run", async () => {
  wait(11, "a", "b");
  await Promise.all([flushResults(), flushResults()]);
  expect(waiting()).toEqual(["a11", "b11"]);
});

test("what one student has waiting is never sent for another who signs in meanwhile", async () => {
  saveSession("token of ada", "", undefined, { id: "ada" });
  wait(0, "a", "b");
  const calls = answerRequests(() => {
    saveSession("token of ben", "", undefined, { id: "ben" });
    return [200];
  });
  await flushResults();
  expect(calls.map(({ body }) => body)).toEqual([{ id: "a" }]);
});
