import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { writeMark } from "#common/storage-archive.ts";
import { answerRequests, WIFI_PAGE } from "#tests/server.ts";
import { events } from "../events.ts";
import {
  clearSession,
  getToken,
  getUser,
  isSignedIn,
  markSetupComplete,
  saveSession,
} from "../session/session.ts";
import { archiveStorage } from "../storage/archived-storage.ts";
import { stored } from "../storage/stored.ts";
import { forgotPassword, login, register, routeAfterAuth } from "./auth-flow.ts";
import { startOAuth } from "./google-sign-in.ts";
import { verifySignInCode } from "./phone-sign-in.ts";
import { saveProfileName } from "./profile-fields.ts";

const link = "vazuzevu://auth/callback#access_token=token";
let openLink: (url: string) => void;
const openExternal = vi.fn(async (_url: string) => true);

beforeEach(() => {
  vi.useRealTimers();
  vi.stubGlobal("vazuzevu", {
    getAppVersion: async () => "1.2.0",
    openExternal,
    onOAuthCallbackRepeat(listener: typeof openLink) {
      openLink = listener;
      return () => {
        openLink = () => {};
      };
    },
  });
});

test("signing in stores the session and sends the computer's name", async () => {
  const session = {
    accessToken: "token",
    refreshToken: "refresh",
    expiresAt: 2_000_000_000,
    sessionId: "s1",
  };
  const calls = answerRequests(() => [200, { ...session, user: { id: "ada" } }]);
  expect(await login("ada@example.com", "secret")).toEqual({ ok: true, accessToken: "token" });
  expect(calls[0]?.body).toMatchObject({ deviceLabel: "Vazuzevu Desktop 1.2.0" });
  expect([getToken(), getUser()]).toEqual(["token", { id: "ada" }]);
});

test.each<[string, (givenUp: AbortSignal) => unknown]>([
  ["password", (givenUp) => login("ada@example.com", "secret", { givenUp })],
  ["phone", (givenUp) => verifySignInCode("+2348030000001", "123456", givenUp)],
  [
    "Google",
    async (givenUp) => {
      await startOAuth(() => {}, { givenUp });
      openLink(link);
    },
  ],
])(
  "a sign-in by %s that was given up meanwhile ends on the server, and nobody is signed in",
  async (_by, begin) => {
    const attempt = new AbortController();
    const calls = answerRequests(({ path }) => {
      if (path !== "/auth/logout") attempt.abort();
      return [200, { accessToken: "token", sessionId: "s1", user: { id: "ada", name: "Ada" } }];
    });
    await begin(attempt.signal);
    await vi.waitFor(() => expect(calls.at(-1)?.path).toBe("/auth/logout"));
    expect(calls.at(-1)?.headers.get("authorization")).toBe("Bearer token");
    expect(calls.at(-1)?.headers.get("x-session-id")).toBe("s1");
    expect([isSignedIn(), getUser()]).toEqual([false, null]);
  },
);

test("after signing in, a student has the name that the account doesn't know yet", async () => {
  saveSession("token", "refresh", undefined, { id: "ada", name: "Ada" });
  saveProfileName("Ada", "Obi");
  clearSession();
  answerRequests(() => [200, { accessToken: "token", user: { id: "ada", name: "Ada" } }]);
  await login("ada@example.com", "secret");
  expect(getUser()).toMatchObject({ name: "Ada Obi", fullName: "Ada Obi" });
});

const refused = { ok: false, error: "No such account." };
test.each([
  ["the server's words", () => login("a@b.c", "x"), [401, { error: "No such account." }], refused],
  [
    "the address to verify",
    () => login("a@b.c", "x"),
    [403, { error: "EMAIL_NOT_VERIFIED" }],
    { ok: false, error: "unverified", unverifiedEmail: "a@b.c" },
  ],
  ["what to do", () => login("a@b.c", "x"), [200], { ok: false, error: "Login failed. Try again." }],
  [
    "what to do",
    () => register("Ada", "a@b.c", "x"),
    [200, { success: false }],
    { ok: false, error: "Registration failed. Try again." },
  ],
  [
    "that nobody was registered by the school's Wi-Fi",
    () => register("Ada", "a@b.c", "x"),
    WIFI_PAGE,
    { ok: false, error: "No connection. Check your internet and try again." },
  ],
  ["nothing of who has an account", () => forgotPassword("a@b.c"), [200], { ok: true }],
] as const)("a refusal tells %s", async (_what, ask, served, answer) => {
  answerRequests(() => served);
  expect(await ask()).toEqual(answer);
  expect(isSignedIn()).toBe(false);
});

test("if the disk is full, signing in fails with advice", async () => {
  writeMark(localStorage, { student: "b", account: "ben", revision: 1, unsaved: [] });
  const enter = () => {
    throw new Error("database or disk is full");
  };
  vi.stubGlobal("vazuzevu", { getAppVersion: async () => "", records: { compareNow: () => [], enter } });
  archiveStorage();
  answerRequests(() => [200, { accessToken: "token", user: { id: "ada" } }]);
  const error = expect.stringContaining("Free some space on its disk");
  expect(await login("ada@example.com", "secret")).toEqual({ ok: false, error });
  expect(isSignedIn()).toBe(false);
});

test("only a student without a complete setup is asked for class and exams", async () => {
  const examTracks = [{ examType: "JAMB", examDate: null, subjects: [] }];
  const signInAs = (id: string) => saveSession("token", "refresh", undefined, { id });
  signInAs("ada");
  for (const leftHalfway of [{}, { examTracks }]) {
    answerRequests(() => [200, { profile: leftHalfway }]);
    expect(await routeAfterAuth()).toEqual({ path: "/education-stage" });
  }
  answerRequests(() => [200, { profile: { examTracks, subjects: ["Physics"] } }]);
  expect(await routeAfterAuth()).toEqual({ path: "/" });

  clearSession();
  const calls = answerRequests(() => [500]);
  signInAs("ada");
  expect(await routeAfterAuth()).toEqual({ path: "/" });
  expect(calls).toEqual([]);
  clearSession();
  signInAs("bola");
  expect(await routeAfterAuth()).toEqual({ path: "/education-stage" });

  // A student who completed the set-up before signing in isn't asked again.
  clearSession();
  markSetupComplete();
  for (const _time of ["first", "second"]) {
    signInAs("chidi");
    expect(await routeAfterAuth()).toEqual({ path: "/" });
    clearSession();
  }
});

test("a sign-in with Google ends with the student that the browser's link is for", async () => {
  vi.useFakeTimers({ now: 1_000_000 });
  saveSession("token of ben", "", undefined, { id: "ben" });
  const calls = answerRequests(() => [200, { user: { id: "ada" }, sessionId: "s1" }]);
  // Listeners of a sign-in send waiting results, so the new account must be stored before they run.
  const heardOf = vi.fn();
  onTestFinished(events.signedIn.on(() => heardOf(getUser()?.id, getToken())));
  const onResult = vi.fn();
  await startOAuth(onResult);
  expect(openExternal.mock.lastCall?.[0]).toMatch(
    /\/auth\/v1\/authorize\?provider=google&redirect_to=vazuzevu%3A%2F%2Fauth%2Fcallback$/,
  );
  openLink("vazuzevu://elsewhere");
  openLink(link);
  openLink(link);
  await vi.waitFor(() =>
    expect(onResult).toHaveBeenCalledExactlyOnceWith({ ok: true, accessToken: "token" }),
  );
  expect(calls[0]?.path).toBe("/auth/me?newSession=1&deviceLabel=Vazuzevu%20Desktop%201.2.0");
  expect(calls[0]?.headers.get("authorization")).toBe("Bearer token");
  expect(heardOf).toHaveBeenCalledExactlyOnceWith("ada", "token");
  expect([getUser(), stored.tokenExpiry.read()]).toEqual([{ id: "ada" }, "4600"]);
});

test.each([
  ["in time", 600_000, link, 200, { ok: true }],
  ["too late", 600_001, link, 200, { error: expect.stringContaining("was not started from this app") }],
  ["before its start", -1, link, 200, { error: expect.stringContaining("was not started from this app") }],
  ["without a token", 0, "vazuzevu://auth/callback", 200, { error: expect.stringContaining("Google") }],
  ["for an account that is refused", 0, link, 500, { error: "Request failed with status 500" }],
])("a sign-in link that arrives %s", async (_when, elapsedMs, url, status, outcome) => {
  vi.useFakeTimers({ now: 1_000_000_000 });
  answerRequests(() => [status, { user: { id: "ada" } }]);
  const onResult = vi.fn();
  await startOAuth(onResult);
  vi.setSystemTime(1_000_000_000 + elapsedMs);
  openLink(url);
  await vi.waitFor(() => expect(onResult).toHaveBeenCalledWith(expect.objectContaining(outcome)));
  expect(isSignedIn()).toBe("ok" in outcome);
});
