import { expect, test } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { answerRequests, disconnect, NETWORK_TEXT, WIFI_PAGE } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { flushQuestionReports, submitQuestionReport } from "./question-reports.ts";

const report = { questionId: "jamb/2019 4", category: "typo", description: "  ", mode: "study" } as const;
const waiting = () => stored.questionReportOutbox.read().length;

test("a report says only what the student filled in", async () => {
  const calls = answerRequests(() => [200]);
  expect(await submitQuestionReport({ ...report, suggestedAnswer: null, selectedOption: "B" })).toBe("sent");
  expect(calls.map(({ path }) => path)).toEqual(["/questions/jamb%2F2019%204/report"]);
  expect(calls[0]?.body).toEqual({
    category: "typo",
    mode: "study",
    selectedOption: "B",
    platform: "desktop",
    clientRequestId: expect.stringMatching(/^d-[0-9a-z]+-[0-9a-f-]{36}$/),
  });
  expect(waiting()).toBe(0);
});

test.each([
  [400, "rejected", 0],
  [401, "queued", 1],
  [429, "queued", 1],
  [503, "queued", 1],
])("after status %i a report is %s", async (status, outcome, left) => {
  answerRequests(() => [status]);
  expect(await submitQuestionReport(report)).toBe(outcome);
  expect(waiting()).toBe(left);
});

test("a report made without a connection is sent later under the same id", async () => {
  expect(await submitQuestionReport(report)).toBe("queued");
  const [queued] = stored.questionReportOutbox.read();
  const calls = answerRequests(() => [200]);
  expect(await flushQuestionReports()).toBe(1);
  expect(calls[0]?.body).toMatchObject({ clientRequestId: queued?.clientRequestId });
  disconnect();
  expect(await flushQuestionReports()).toBe(0);
});

test.each([
  ["the login page of a Wi-Fi network", WIFI_PAGE],
  ["a plain text of the network", NETWORK_TEXT],
])("a report stays in the outbox if only %s replied", async (_reply, reply) => {
  answerRequests(() => reply);
  expect(await submitQuestionReport(report)).toBe("queued");
  expect(waiting()).toBe(1);
});

test("a report that can be neither sent nor stored is not announced as saved", async () => {
  leaveStorageFree(10);
  expect(await submitQuestionReport(report)).toBe("rejected");
});
