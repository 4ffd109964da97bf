import { beforeEach, expect, test } from "vitest";
import type { Attempt } from "#common/api/attempts.ts";
import { appendTestHistory, getTestHistory } from "~/lib/practice/history/history.ts";
import { question, result } from "../../../renderer/src/test-data.ts";
import { answerRequests, WIFI_PAGE } from "../../../renderer/src/test-server.ts";
import { VorovaduZuz } from "./apiClient.ts";
import { ZadadoviDodidez } from "./historySync.ts";

const { queueAttempt, flush, pull, _attemptPayloads, OUTBOX_KEY } = ZadadoviDodidez;
const signIn = (id: string) => VorovaduZuz.saveSession({ accessToken: "token", user: { id } });
const waiting = () =>
  JSON.parse(localStorage.getItem(OUTBOX_KEY) ?? "[]").map(
    ({ owner, tries }: { owner: string; tries: number }) => `${owner}${tries}`,
  );

const taken = (day: number) =>
  result(new Date(Date.UTC(2026, 0, day)).toISOString(), { Biology: [question("osmosis", 0)] });
const SUBJECTS = [{ id: "biology", name: "Biology" }];

async function submit(day: number) {
  appendTestHistory(taken(day));
  queueAttempt(taken(day), SUBJECTS);
  await flush();
}

beforeEach(() => signIn("ada"));

test("each subject is an attempt in the account's words, with the questions of the caller's key", () => {
  const questions = { "food-nutrition": [question("a", 1), question("b", 5), question("", 0)] };
  const test = { ...taken(1), id: "x.y/z", timeTaken: 59.5, questions };
  const [attempt] = _attemptPayloads(
    {
      ...test,
      subjects: [{ name: "Food/Nutrition", total: 3, correct: 4, wrong: 0, unanswered: 0, score: 0 }],
    },
    [{ id: "food-nutrition", name: "Food/Nutrition" }],
  );
  expect(attempt).toMatchObject({
    id: "000xyz-0",
    correct: 3,
    timeTakenSeconds: 60,
    questionIds: ["a", "b"],
    answers: { a: "B" },
    details: { resultId: "x.y/z", fmt: "dt1", entry: { id: "x.y/z" } },
  });
});

test.each([
  ["study", "practice"],
  ["paper", "past_paper"],
  ["mock paper", "mock"],
  ["topic paper", "past_paper"],
  ["ai mistakes", "ai_generated"],
])("the mode %s is %s on the account", (mode, sent) => {
  expect(_attemptPayloads({ ...taken(1), mode }, SUBJECTS)[0]?.mode).toBe(sent);
});

test.each([
  ["nobody answers", () => null, ["ada0", "ada0"]],
  ["a school's Wi-Fi answers", () => WIFI_PAGE, ["ada0", "ada0"]],
  ["the session has ended", () => [401] as const, ["ada0", "ada0"]],
  ["the server is in trouble", () => [503] as const, ["ada1", "ada1"]],
  ["the server will never take them", () => [422] as const, []],
  ["the server takes them", () => [200] as const, []],
])("when %s, attempts wait or are done with", async (_case, answer, left) => {
  await submit(1);
  await submit(2);
  const given = answer();
  if (given) answerRequests(() => given);
  await flush();
  expect(waiting()).toEqual(left);
});

test("after its twentieth try another failure gives an attempt up", async () => {
  await submit(1);
  answerRequests(() => [500]);
  for (let tries = 1; tries <= 20; tries++) await flush();
  expect(waiting()).toEqual(["ada20"]);
  await flush();
  expect(waiting()).toEqual([]);
});

test("tests of one student wait while another is signed in, and come down on the next computer", async () => {
  await submit(1);
  signIn("ben");
  const calls = answerRequests(() => [200]);
  await submit(2);
  expect(calls).toHaveLength(1);
  signIn("ada");
  await flush();
  expect(calls).toHaveLength(2);

  localStorage.clear();
  signIn("ada");
  const elsewhere = { details: { resultId: "1", entry: taken(3) } };
  answerRequests(() => [200, { attempts: [...calls.map(({ body }) => body as Attempt), elsewhere, null] }]);
  expect(await pull()).toBe(true);
  expect(getTestHistory()).toEqual([taken(2), taken(1)]);
  expect(await pull()).toBe(false);
});
