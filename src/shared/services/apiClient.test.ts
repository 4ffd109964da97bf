import { beforeEach, expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { VorovaduZuz } from "./apiClient.ts";

const { KEYS, apiFetch } = VorovaduZuz;
beforeEach(() => {
  for (const key of Object.values(KEYS)) localStorage.setItem(key, JSON.stringify(key));
  localStorage.setItem("test_history", "[]");
});
const sessionLeft = () => Object.values(KEYS).filter((key) => localStorage.getItem(key) !== null).length;

test.each([
  [
    401,
    { code: "SESSION_REVOKED" },
    "You were signed out because this account was used on another device.",
    0,
  ],
  [503, { code: "SESSION_MISSING" }, "Your session has expired. Please sign in again.", 6],
  [401, {}, "Please sign in again to continue.", 6],
  [429, { error: "slow down" }, "Too many attempts. Please wait a moment and try again.", 6],
  [503, { error: "down" }, "Vazuzevu is having trouble right now. Please try again shortly.", 6],
  [403, { error: "Not yours." }, "Not yours.", 6],
  [403, "<html>", "That did not work. Please try again.", 6],
])("for status %s with %o the message is: %s", async (status, body, error, keysLeft) => {
  // The server still renews the tokens of a session that it has ended.
  answerRequests(({ path }) => (path === "/auth/refresh" ? [200, { accessToken: "new" }] : [status, body]));
  expect(await apiFetch("/me/attempts")).toMatchObject({ ok: false, status, error });
  expect(sessionLeft()).toBe(keysLeft);
  expect(localStorage.getItem("test_history")).toBe("[]");
});

test("a request without a response resolves to a message and never throws", async () => {
  expect(await apiFetch("/me/attempts")).toEqual({
    ok: false,
    status: 0,
    data: null,
    error: "No connection. Check your internet and try again.",
  });
  answerRequests(() => new Promise(() => {}));
  expect((await apiFetch("/me/attempts", { timeoutMs: 5 })).error).toContain("taking longer than expected");
});
