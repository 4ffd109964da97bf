import "fake-indexeddb/auto";
import { beforeEach, expect, test, vi } from "vitest";
import { archiveOf } from "#tests/data.ts";
import { answerRequests, disconnect } from "#tests/server.ts";
import { getSessionId, getToken, isSignedIn, saveSession } from "../session/session.ts";
import { changePassword, deleteAccount, whyNotChanged } from "./security.ts";

const forget = vi.fn(archiveOf("ada").forget);

beforeEach(() => {
  forget.mockClear();
  vi.stubGlobal("vazuzevu", {
    records: { ...archiveOf("ada"), forget },
    runningTest: { forget: async () => {} },
    log: () => {},
  });
  saveSession("token", "refresh", undefined, { id: "ada" }, "session");
});

test("changing the password keeps this computer signed in", async () => {
  const session = { accessToken: "new token", refreshToken: "new refresh", sessionId: "new session" };
  answerRequests(() => [200, { session }]);
  await changePassword("old", "a new phrase");
  expect([getToken(), getSessionId()]).toEqual(["new token", "new session"]);
  answerRequests(() => [200]);
  await changePassword("old", "a new phrase");
  expect([getToken(), getSessionId()]).toEqual(["new token", "new session"]);
});

test("deleting the account deletes the student's records on this computer", async () => {
  const calls = answerRequests(() => [200]);
  expect(await deleteAccount()).toEqual({ ok: true });
  expect(calls.at(-1)).toMatchObject({ method: "DELETE", path: "/auth/account", body: undefined });
  expect(forget).toHaveBeenCalledExactlyOnceWith("ada");
  expect(isSignedIn()).toBe(false);
});

test("a deleted account is signed out, even if its records are locked", async () => {
  forget.mockImplementationOnce(() => {
    throw new Error("database is locked");
  });
  answerRequests(() => [200]);
  expect(await deleteAccount()).toEqual({ ok: true });
  expect(isSignedIn()).toBe(false);
});

test.each([
  [403, { code: "REAUTH_WRONG_PASSWORD" }, "wrong_password", /^That password is not right/],
  [403, { code: "REAUTH_WRONG_PASSWORD", error: "Try once more." }, "wrong_password", /^Try once more/],
  [403, { code: "REAUTH_REQUIRED", error: "REAUTH_REQUIRED" }, "reauth", /delete within 15 minutes/],
  [500, { error: "Out of order" }, "server", /^The server could not delete/],
  [200, { success: false }, "server", /^The server could not delete/],
  [401, { code: "SESSION_REVOKED" }, "reauth", /^Signed out because this account signed in/],
  [0, {}, "network", /^No internet connection/],
])("an account that is not deleted stays signed in: %s %j", async (status, data, reason, message) => {
  answerRequests(() => {
    if (status === 0) throw new TypeError("Failed to fetch");
    return [status, data];
  });
  expect(await deleteAccount("secret")).toEqual({
    ok: false,
    reason,
    message: expect.stringMatching(message),
  });
  expect(forget).not.toHaveBeenCalled();
  expect(isSignedIn()).toBe(true);
});

test("if the connection breaks after a request was sent, the student reads that it may have been carried out", async () => {
  answerRequests(({ method }) => {
    if (method !== "GET") throw new TypeError("Failed to fetch");
    return [200];
  });
  expect(await deleteAccount()).toMatchObject({
    reason: "unanswered",
    message: expect.stringContaining("your account may have been deleted"),
  });
  const failure = await changePassword("old", "a new phrase").catch((failure) => failure);
  expect(whyNotChanged(failure)).toContain("your password may have been changed");
  disconnect();
  const offline = await changePassword("old", "a new phrase").catch((failure) => failure);
  expect(whyNotChanged(offline)).toMatch(/^No internet connection/);
});
