import { expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { AuthService } from "./authService.ts";

const inSeconds = (seconds: number) => String(Math.floor(Date.now() / 1000) + seconds);

test.each([
  ["a session that still runs", "token", inSeconds(60), true],
  ["one that has ended", "token", inSeconds(-1), false],
  ["one without an end", "token", "", false],
  ["an unreadable end", "token", "soon", false],
  ["no session", "", inSeconds(60), false],
])("%s", (_case, token, expiry, isAuthenticated) => {
  if (token) localStorage.setItem("vazuzevu_token", token);
  localStorage.setItem("vazuzevu_token_expiry", expiry);
  expect(AuthService.isAuthenticated()).toBe(isAuthenticated);
});

test("an expired session is renewed before the student has to sign in", async () => {
  localStorage.setItem("vazuzevu_refresh", "old");
  const calls = answerRequests(() => [200, { accessToken: "new", refreshToken: "newer", expiresAt: 4e9 }]);
  expect(await AuthService.guard()).toBe(true);
  expect(calls).toMatchObject([{ path: "/auth/refresh", body: { refreshToken: "old" } }]);
  expect([AuthService.getToken(), localStorage.getItem("vazuzevu_refresh")]).toEqual(["new", "newer"]);
});
