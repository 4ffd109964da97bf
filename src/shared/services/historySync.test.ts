import { expect, test } from "vitest";
import { appendTestHistory, getTestHistory } from "~/lib/practice/history/history.ts";
import { question, result } from "../../../renderer/src/test-data.ts";
import { answerRequests } from "../../../renderer/src/test-server.ts";
import { VorovaduZuz } from "./apiClient.ts";
import { ZadadoviDodidez } from "./historySync.ts";

const { queueAttempt, flush, sync, _attemptPayloads, OUTBOX_KEY } = ZadadoviDodidez;
const taken = result("2026-10-05T08:00:00.000Z", { Biology: [question("osmosis", 0)] }, "paper");

test.each([
  ["study", "practice"],
  ["paper", "past_paper"],
  ["mock paper", "mock"],
  ["topic paper", "past_paper"],
])("the mode %s is %s on the account", (mode, sent) => {
  expect(_attemptPayloads({ ...taken, mode })[0]?.mode).toBe(sent);
});

test("a test waits for its student and a connection, goes up whole, and comes down elsewhere", async () => {
  const signIn = (id: string) => VorovaduZuz.saveSession({ accessToken: "token", user: { id } });
  signIn("ada");
  appendTestHistory(taken);
  queueAttempt(taken);
  await flush();
  signIn("ben");
  const calls = answerRequests(() => [200, { attempts: [] }]);
  await flush();
  expect(calls).toHaveLength(0);

  signIn("ada");
  await flush();
  expect(localStorage.getItem(OUTBOX_KEY)).toBeNull();
  expect(calls.map(({ body }) => body)).toMatchObject([
    { mode: "past_paper", details: { resultId: taken.id, fmt: "dt1", entry: taken } },
  ]);

  localStorage.removeItem("test_history");
  answerRequests(() => [200, { attempts: [calls[0]?.body] }]);
  expect([await sync(), await sync()]).toEqual([true, false]);
  expect(getTestHistory()).toEqual([taken]);
});

test("an access token that has run out is not renewed: the page may be gone before the new one arrives", async () => {
  await import("../../core/begin.ts");
  const user = { id: "ada" };
  VorovaduZuz.saveSession({ accessToken: "old", refreshToken: "refresh", expiresAt: 1, user });
  const calls = answerRequests(() => [401]);
  queueAttempt(taken);
  await flush();
  expect(calls.map(({ path }) => path)).toEqual(["/me/attempts"]);
  expect(JSON.parse(localStorage.getItem(OUTBOX_KEY) ?? "")).toMatchObject([{ owner: "ada", attempts: 0 }]);
});
