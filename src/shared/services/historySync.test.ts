import { expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import { answerRequests, disconnect } from "#tests/server.ts";
import type { AttemptPayload } from "~/lib/practice/history/attempt-payloads.ts";
import {
  adoptLegacyOutbox,
  flushAttempts,
  queueAttempt as queueOnOtherPages,
} from "~/lib/practice/history/attempt-upload.ts";
import { appendTestHistory, getTestHistory } from "~/lib/practice/history/history.ts";
import { pullHistory } from "~/lib/practice/history/history-pull.ts";
import { listMistakes } from "~/lib/practice/history/mistake-ledger.ts";
import type { TestResult } from "~/lib/practice/results.ts";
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

test("a test is uploaded once its student is signed in", async () => {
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
});

test("tests of both sets of pages reach the account once, and another computer gets each of them", async () => {
  const signIn = () => VorovaduZuz.saveSession({ accessToken: "token", user: { id: "ada" } });
  const takenOn = (day: number) => result(`2026-10-0${day}`, { Biology: [question(`q${day}`, 1)] });
  const [first, second, other] = [takenOn(5), takenOn(6), takenOn(7)] as const;
  const history = () => getTestHistory().map(({ id }) => id);
  const { answer, downloadCount } = createAccount();

  signIn();
  answerRequests(answer);
  appendTestHistory(first);
  queueAttempt(first);
  await flush();
  disconnect();
  appendTestHistory(second);
  queueAttempt(second);
  expect(localStorage.getItem(OUTBOX_KEY)).not.toContain("Question q6");
  appendTestHistory(other);
  queueOnOtherPages(other);
  await Promise.all([flush(), flushAttempts()]);

  const calls = answerRequests(answer);
  // As the other pages begin.
  adoptLegacyOutbox();
  await flushAttempts();
  await pullHistory();
  await sync();
  const uploaded = calls.flatMap(({ body }) => (body as AttemptPayload | undefined)?.details.resultId ?? []);
  expect(uploaded.sort()).toEqual([second.id, other.id]);
  expect(history()).toEqual([other.id, second.id, first.id]);

  localStorage.clear();
  signIn();
  expect([await sync(), await sync()]).toEqual([true, false]);
  expect(history()).toEqual([second.id, first.id]);
  expect(listMistakes()).toHaveLength(2);
  expect(await pullHistory()).toBe(1);
  expect(getTestHistory()).toEqual([other, second, first]);
  // Once for each set of pages on each computer.
  expect(downloadCount()).toBe(4);
});

/** An account on the server. Counts the downloads that were not answered with "not modified". */
function createAccount() {
  const attempts = new Map<string, AttemptPayload>();
  let downloads = 0;
  let changes = 0;
  const version = () => `"${changes}"`;
  const answer: Parameters<typeof answerRequests>[0] = ({ method, body, headers }) => {
    if (method === "POST") {
      const versionBefore = version();
      const attempt = body as AttemptPayload;
      attempts.set(attempt.id, attempt);
      changes++;
      return [200, { versionBefore, version: version() }];
    }
    if (headers.get("if-none-match") === version()) return [304];
    downloads++;
    return Response.json({ attempts: [...attempts.values()] }, { headers: { etag: version() } });
  };
  return { answer, downloadCount: () => downloads };
}

test("an attempt keeps to what the server accepts, and finds questions under the key of the subject list", () => {
  const questions = Array.from({ length: 501 }, (_, at) => question(`q${at}`, at === 0 ? 5 : 4));
  const [score] = taken.subjects;
  const odd = {
    ...taken,
    timeTaken: -3,
    subjects: [{ ...score, name: "Biology", total: 2, correct: 3 }],
    questions: { bio: questions },
  } as TestResult;
  const [attempt] = _attemptPayloads(odd, [{ id: "bio", name: "Biology" }]);
  expect(attempt).toMatchObject({ total: 2, correct: 2, timeTakenSeconds: 0, details: { entry: odd } });
  expect(attempt?.questionIds).toHaveLength(500);
  expect([attempt?.answers.q0, attempt?.answers.q1]).toEqual([undefined, "E"]);
});

test("queueing a result again replaces its waiting attempt", async () => {
  VorovaduZuz.saveSession({ accessToken: "token", user: { id: "ada" } });
  for (const timeTaken of [60, 90]) queueAttempt({ ...taken, timeTaken });
  await flush();
  const calls = answerRequests(() => [200]);
  await flush();
  expect(calls.map(({ body }) => body)).toMatchObject([{ timeTakenSeconds: 90 }]);
});

test("a test whose upload failed is sent again", async () => {
  VorovaduZuz.saveSession({ accessToken: "token", user: { id: "ada" } });
  answerRequests(() => [503]);
  queueAttempt(taken);
  await flush();
  const calls = answerRequests(() => [200]);
  await flush();
  expect(calls.map(({ body }) => (body as AttemptPayload).details.resultId)).toEqual([taken.id]);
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
