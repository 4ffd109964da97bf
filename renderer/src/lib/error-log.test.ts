import { expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { flushErrorReports, recordRendererError } from "./error-log.ts";
import { saveSession } from "./session/session.ts";
import { stored } from "./storage/stored.ts";

interface Sent {
  reports: { message: string }[];
}

const note = (count: number) => {
  for (let number = 1; number <= count; number += 1) recordRendererError(`e${number}`);
};
const settled = () => new Promise((done) => setTimeout(done, 5));
const messages = (body: unknown) => (body as Sent).reports.map(({ message }) => message);

test("errors wait while there is no connection, and go out ten at a time, oldest first", async () => {
  note(12);
  await settled();
  saveSession("token");
  let status = 500;
  const calls = answerRequests(() => [status]);
  await flushErrorReports();
  status = 200;
  for (let time = 0; time < 3; time += 1) await flushErrorReports();
  const tenFirst = Array.from({ length: 10 }, (_, place) => `e${place + 1}`);
  expect(calls.map(({ body }) => messages(body))).toEqual([tenFirst, tenFirst, ["e11", "e12"]]);
  expect(calls[0]?.headers.get("authorization")).toBe("Bearer token");
});

test("an error recorded during an upload isn't marked as sent", async () => {
  const calls = answerRequests(async () => {
    if (calls.length === 1) recordRendererError("second");
    return [200];
  });
  recordRendererError("first");
  await settled();
  await flushErrorReports();
  expect(calls.map(({ body }) => messages(body))).toEqual([["first"], ["second"]]);
});

test("a full log drops reported errors first", async () => {
  answerRequests(() => [200]);
  note(1);
  await settled();
  answerRequests(() => [500]);
  recordRendererError(new Error("x".repeat(600)), { fatal: true, route: "/tests" });
  note(99);
  const log = stored.errorLog.read();
  expect(log).toHaveLength(100);
  expect(log[0]).toMatchObject({ message: "x".repeat(500), fatal: true, route: "/tests" });
});
