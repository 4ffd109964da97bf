import { expect, test, vi } from "vitest";
import { question, result } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { appendTestHistory, getTestHistory } from "~/lib/practice/history/history.ts";
import { getUser, isSetupComplete, isSignedIn } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { VorovaduZuz } from "./apiClient.ts";
import { ZadadoviDodidez } from "./historySync.ts";

const { queueAttempt, flush, sync, _attemptPayloads, OUTBOX_KEY } = ZadadoviDodidez;
const taken = result("2026-10-05T08:00:00.000Z", { Biology: [question("osmosis", 0)] }, "paper");

test.each([
  ["study", "practice"],
  ["paper", "past_paper"],
  ["mock paper", "mock"],
  ["topic paper", "past_paper"],
])("the mode %s is uploaded as %s", (mode, sent) => {
  expect(_attemptPayloads({ ...taken, mode })[0]?.mode).toBe(sent);
});

test("a test is uploaded once its student is signed in, and downloaded on another computer", async () => {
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

test("an expired session is renewed, and a revoked one ends here too", async () => {
  await import("../../core/begin.ts");
  const user = { id: "ada", email: "ada@example.com" };
  VorovaduZuz.saveSession({ accessToken: "old", refreshToken: "refresh", expiresAt: 1, user });
  stored.setupComplete.write("1");
  const calls = answerRequests(({ path, headers }) => {
    if (path === "/auth/refresh") return [200, { accessToken: "new", refreshToken: "refresh 2" }];
    return headers.get("authorization") === "Bearer new" ? [200] : [401];
  });
  queueAttempt(taken);
  await flush();
  expect(calls.map(({ path }) => path)).toEqual(["/auth/refresh", "/me/attempts"]);
  expect(localStorage.getItem(OUTBOX_KEY)).toBeNull();

  answerRequests(() => [401, { code: "SESSION_REVOKED" }]);
  await sync();
  expect([isSignedIn(), getUser(), isSetupComplete()]).toEqual([false, null, true]);
  expect(stored.endedSession.read()).toMatchObject({
    why: expect.stringContaining("another device"),
    email: user.email,
  });

  queueAttempt({ ...taken, id: "later" });
  await flush();
  VorovaduZuz.saveSession({ accessToken: "newer", user });
  const later = answerRequests(() => [200]);
  await flush();
  expect(later.map(({ body }) => body)).toMatchObject([{ details: { resultId: "later" } }]);
});

test("tests in an older version's outbox are uploaded", async () => {
  VorovaduZuz.saveSession({ accessToken: "token", user: { id: "ada" } });
  const [payload] = _attemptPayloads(taken);
  localStorage.setItem("vazuzevu_attempt_outbox", JSON.stringify([{ owner: "ada", tries: 2, payload }]));
  vi.resetModules();
  const calls = answerRequests(() => [200]);
  await (await import("./historySync.ts")).ZadadoviDodidez.flush();
  expect(calls.map(({ body }) => body)).toMatchObject([{ id: payload?.id }]);
});
