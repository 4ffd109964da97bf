import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { clearSession, getToken, isSignedIn, saveSession, updateTokens } from "../session/session.ts";
import { authFetch } from "./auth-fetch.ts";
import apiClient, { type ApiError } from "./client.ts";
import { apiErrorText } from "./error-text.ts";
import {
  setAccountSuspendedHandler,
  setSessionRevokedHandler,
  setUnauthorizedHandler,
} from "./session-end.ts";
import { whyFailed } from "./why-failed.ts";

const ended = vi.fn();
const now = Math.floor(Date.now() / 1000);

beforeEach(() => {
  saveSession("old", "refresh", now + 900, { id: "ada" }, "s1");
  setUnauthorizedHandler(() => ended("unauthorized"));
  setSessionRevokedHandler((message) => ended("revoked", message));
  setAccountSuspendedHandler((message) => ended("suspended", message));
});
afterEach(async () => {
  ended.mockClear();
  // Waits until the next event-loop turn, as a renewal is shared within one.
  await new Promise((done) => setTimeout(done));
});

const failure = (call: Promise<unknown>) =>
  call.then(
    () => expect.fail(),
    (error: ApiError) => error,
  );
const renewed = { accessToken: "new", refreshToken: "refresh 2", expiresAt: now + 900 };
const bearer = (headers: Headers) => headers.get("authorization");

test("two calls with an expired token share one renewal, and both succeed", async () => {
  const calls = answerRequests(({ path, headers }) => {
    if (path === "/auth/refresh") return [200, renewed];
    return bearer(headers) === "Bearer new" ? [200, { path }] : [401];
  });
  const answers = await Promise.all([apiClient.get("/profile"), apiClient.post("/me/attempts", {})]);
  expect(answers).toEqual([{ data: { path: "/profile" } }, { data: { path: "/me/attempts" } }]);
  expect(calls.filter(({ path }) => path === "/auth/refresh")).toHaveLength(1);
  expect(ended).not.toHaveBeenCalled();
});

test("a token about to expire is renewed before the call", async () => {
  saveSession("old", "refresh", now + 30, undefined, "s1");
  const calls = answerRequests(({ path }) => (path === "/auth/refresh" ? [200, renewed] : [200]));
  await apiClient.put("/profile", { state: "Kano" });
  expect(calls.map(({ path, headers }) => [path, bearer(headers), headers.get("x-session-id")])).toEqual([
    ["/auth/refresh", null, null],
    ["/profile", "Bearer new", "s1"],
  ]);
  expect(calls[1]?.body).toEqual({ state: "Kano" });
});

test("a clock that is ahead doesn't cause a renewal before every call", async () => {
  saveSession("old", "refresh", now - 60, undefined, "s1");
  const expired = { ...renewed, accessToken: "newer", expiresAt: now - 60 };
  const calls = answerRequests(({ path }) => (path === "/auth/refresh" ? [200, expired] : [200]));
  for (const path of ["/profile", "/me/attempts"]) {
    await apiClient.get(path);
    await new Promise((done) => setTimeout(done));
  }
  expect(calls.map(({ path }) => path)).toEqual(["/auth/refresh", "/profile", "/me/attempts"]);
});

test("after the session has ended, calls don't begin with a renewal in vain", async () => {
  saveSession("old", "ended", now - 60);
  const calls = answerRequests(() => [401, { code: "SESSION_REVOKED" }]);
  for (const path of ["/profile", "/me/attempts"]) {
    await failure(apiClient.get(path, { skipAuthRedirect: true }));
    await new Promise((done) => setTimeout(done));
  }
  expect(calls.map(({ path }) => path)).toEqual(["/auth/refresh", "/profile", "/me/attempts"]);
});

test("signing out during a slow renewal really signs out", async () => {
  const calls = answerRequests(({ path }) => {
    if (path !== "/auth/refresh") return [401];
    clearSession();
    return [200, renewed];
  });
  await failure(apiClient.get("/profile"));
  expect(isSignedIn()).toBe(false);
  expect(calls).toHaveLength(2);
});

test("a failed renewal for the previous account doesn't sign out the current one", async () => {
  answerRequests(({ path }) => {
    if (path === "/auth/refresh") saveSession("of bola", "refresh of bola");
    return [401];
  });
  await failure(apiClient.get("/profile"));
  expect(getToken()).toBe("of bola");
  expect(ended).not.toHaveBeenCalled();
});

const elsewhere = "Signed out because this account signed in on another device.";
const renewal = "Could not reach Vazuzevu to renew your session. Check your connection and try again.";
const unavailable = "Vazuzevu is briefly unavailable. Please try again in a moment.";

test.each<[string, number, object, number, string, string | null]>([
  [
    "the account signed in elsewhere",
    401,
    { code: "SESSION_REVOKED", error: "x" },
    200,
    elsewhere,
    "revoked",
  ],
  [
    "the session is unknown",
    401,
    { code: "SESSION_MISSING", error: "x" },
    200,
    "Please sign in again.",
    "unauthorized",
  ],
  ["the renewal is refused", 401, {}, 401, "Please sign in again.", "unauthorized"],
  ["the renewed token is refused", 401, { message: "Who are you?" }, 200, "Who are you?", "unauthorized"],
  [
    "the account is suspended",
    403,
    { code: "ACCOUNT_SUSPENDED", error: "Closed." },
    200,
    "Closed.",
    "suspended",
  ],
  ["the renewal fails", 401, {}, 500, renewal, null],
  ["something is forbidden", 403, { error: "Not yours." }, 200, "Not yours.", null],
  ["the server is unavailable", 503, {}, 200, unavailable, null],
  ["the server gives no reason", 418, {}, 200, "Request failed with status 418", null],
])(
  "if %s, the student is told so, and is signed out only if the session has ended",
  async (_case, status, body, renewal, message, handler) => {
    answerRequests(({ path }) => (path === "/auth/refresh" ? [renewal, renewed] : [status, body]));
    const errors = await Promise.all([
      failure(apiClient.get("/profile")),
      failure(apiClient.get("/me/attempts")),
    ]);
    expect(errors.map((error) => [error.status, error.message, error.data])).toEqual([
      [status, message, body],
      [status, message, body],
    ]);
    expect(isSignedIn()).toBe(handler === null);
    expect(ended.mock.calls.map(([kind]) => kind)).toEqual(handler ? [handler] : []);
  },
);

test("a call can opt out of ending the session: the student is asked to sign in until that call succeeds", async () => {
  answerRequests(() => [401, { code: "SESSION_REVOKED" }]);
  expect(await failure(apiClient.get("/account/identity", { skipAuthRedirect: true }))).toMatchObject({
    message: elsewhere,
  });
  expect(isSignedIn()).toBe(true);
  expect(ended).not.toHaveBeenCalled();
  expect(whyFailed("No connection")).toBe(elsewhere);
  answerRequests(() => [200]);
  await apiClient.get("/content/feature-flags");
  expect(whyFailed("No connection")).toBe(elsewhere);
  await apiClient.get("/account/identity");
  expect(whyFailed("No connection")).toBe("No connection");
});

test("the student is asked in our own words, and until any call succeeds with newer tokens", async () => {
  answerRequests(({ path }) =>
    path === "/auth/refresh" ? [200, renewed] : [401, { error: "jwt malformed" }],
  );
  await failure(apiClient.get("/account/identity", { skipAuthRedirect: true }));
  expect(whyFailed("No connection")).toBe("Your session has ended. Please sign in again.");
  answerRequests(() => [200]);
  updateTokens("of a changed password");
  await apiClient.get("/notifications");
  expect(whyFailed("No connection")).toBe("No connection");
});

test("a wrong password shows the server's message and doesn't end the session", async () => {
  const calls = answerRequests(() => [401, { error: "Wrong e-mail or password." }]);
  expect(await failure(apiClient.post("/auth/login?from=app", {}))).toMatchObject({
    message: "Wrong e-mail or password.",
  });
  expect(calls).toHaveLength(1);
  expect(isSignedIn()).toBe(true);
});

test("if the computer's date is before this version was built, the date is the reason", async () => {
  vi.stubGlobal("BUILT_AT", Date.now() + 60_000);
  const error = await failure(apiClient.get("/profile"));
  expect(error.message).toMatch(/^This computer's date is wrong/);
  expect(apiErrorText(error, "")).toBe(error.message);
});

test("network errors, timeouts and invalid JSON are distinguished from refusals", async () => {
  const offline = "No connection. Check your internet and try again.";
  expect(await failure(apiClient.get("/profile"))).toMatchObject({
    status: 0,
    isNetworkError: true,
    message: offline,
  });
  answerRequests(() => [200, "<html>"]);
  expect(await failure(apiClient.get("/profile"))).toMatchObject({ status: 0, message: offline });
  const leaving = new AbortController();
  answerRequests(() => new Promise(() => setTimeout(() => leaving.abort())));
  for (const signal of [leaving.signal, AbortSignal.abort()]) {
    expect((await failure(apiClient.get("/profile", { signal }))).message).toContain("took too long");
  }
});

test("a large request gets the time that it needs on a slow connection, a small one doesn't", async () => {
  vi.useFakeTimers();
  const settled: string[] = [];
  answerRequests(() => new Promise((answer) => setTimeout(() => answer([200]), 80_000)));
  for (const [size, bytes] of [["small", 4000] as const, ["large", 170_000] as const]) {
    apiClient.post("/me/attempts", "x".repeat(bytes)).then(
      () => settled.push(`${size}: sent`),
      () => settled.push(`${size}: aborted`),
    );
  }
  await vi.advanceTimersByTimeAsync(90_000);
  vi.useRealTimers();
  expect(settled).toEqual(["small: aborted", "large: sent"]);
});

test.each([
  ["that stalls is aborted", { 0: "[1" }, "took too long"],
  ["that arrives slowly but steadily is complete", { 0: "[1", 20: ",2", 40: ",3", 60: "]" }, null],
])("a response %s", async (_case, pieces, complaint) => {
  vi.useFakeTimers();
  const body = new ReadableStream({
    start(answer) {
      for (const [second, piece] of Object.entries(pieces)) {
        setTimeout(() => {
          answer.enqueue(new TextEncoder().encode(piece));
          if (piece === "]") answer.close();
        }, 1000 * Number(second));
      }
    },
  });
  answerRequests(() => new Response(body, { headers: { "content-type": "application/json" } }));
  const answer = apiClient.get("/profile").then(
    () => null,
    ({ message }: ApiError) => message,
  );
  await vi.advanceTimersByTimeAsync(100_000);
  vi.useRealTimers();
  expect(await answer).toEqual(complaint && expect.stringContaining(complaint));
});

test.each([
  [200, 0],
  [403, 0],
  [503, 503],
])("a web page with status %i counts as status %i", async (sent, status) => {
  answerRequests(() => [sent, "<title>Blocked by your school</title>", "text/html; charset=utf-8"]);
  expect(await failure(apiClient.get("/profile"))).toMatchObject({ status });
  expect(isSignedIn()).toBe(true);
});

test("direct requests carry the session to our API only, and are repeated after a renewal", async () => {
  const calls = answerRequests(({ path, headers }) => {
    if (path === "/auth/refresh") return [200, renewed];
    return bearer(headers) === "Bearer old" ? [401] : [200];
  });
  const api = "https://api.vazuzevu.com/api";
  const urls = [`${api}.evil.example/x`, "https://example.com/api/x", `${api}/ai/chat`];
  const statuses = [];
  for (const url of urls) statuses.push((await authFetch(url)).status);
  expect(statuses).toEqual([200, 200, 200]);
  expect(calls.map(({ headers }) => bearer(headers))).toEqual([null, null, "Bearer old", null, "Bearer new"]);
});
