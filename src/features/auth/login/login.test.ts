import { findByText, getByLabelText, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";

const openPage = vi.hoisted(() => vi.fn());
vi.mock("../../../core/open-page.ts", () => ({ openPage }));

const page = document.body;
const press = (name: string) => userEvent.click(getByRole(page, "button", { name }));

let openLink: (url: string) => void;
beforeEach(async () => {
  openPage.mockClear();
  vi.stubGlobal("vazuzevu", {
    getAppVersion: async () => "1.0.0",
    openExternal: async () => true,
    onOAuthCallbackRepeat(listener: typeof openLink) {
      openLink = listener;
      return () => {
        openLink = () => {};
      };
    },
  });
  page.replaceChildren();
  vi.resetModules();
  await import("./login.ts");
});

async function signIn() {
  await userEvent.type(getByLabelText(page, "Email address"), "ada@example.com");
  await userEvent.type(getByLabelText(page, "Password"), "blue-biro{Enter}");
}

test("a sign-in keeps the account as the server describes it and opens the home page", async () => {
  const user = { id: "ada", email: "ada@example.com", plan: "free" };
  answerRequests(() => [200, { accessToken: "token", expiresAt: 2_000_000_000, sessionId: "s1", user }]);
  await signIn();
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledWith("home"));
  expect(JSON.parse(localStorage.getItem("vazuzevu_user") ?? "")).toEqual(user);
  expect(localStorage.getItem("vazuzevu_setup_complete")).toBe("1");
});

test.each([
  [
    "in the server's words",
    () => answerRequests(() => [401, { error: "Wrong password." }]),
    "Wrong password.",
  ],
  ["without its status", () => answerRequests(() => [500]), "Login failed. Try again."],
  ["as a lack of connection", () => {}, "No connection. Check your internet and try again."],
])("a failed sign-in is explained %s, and can be tried again", async (_how, serve, words) => {
  serve();
  await signIn();
  expect(await findByText(page, words)).toBeVisible();
  expect(getByRole(page, "button", { name: "Sign In" })).toBeEnabled();
});

test.each([
  [200, "Sent! Check your inbox."],
  [500, "Could not send the email. Try again in a moment."],
])("for status %i the student reads: %s", async (status, words) => {
  const calls = answerRequests(({ path }) =>
    path === "/auth/login" ? [403, { error: "EMAIL_NOT_VERIFIED", email: "ada@school.ng" }] : [status],
  );
  await signIn();
  expect(await findByText(page, "Your email hasn't been verified yet.")).toBeVisible();
  await press("Resend verification email");
  expect(await findByText(page, words)).toBeVisible();
  expect(calls.at(-1)?.body).toEqual({ email: "ada@school.ng" });
  expect(getByRole(page, "button", { name: "Resend verification email" })).toBeDisabled();

  answerRequests(() => [401, { error: "Wrong password." }]);
  await press("Sign In");
  expect(await findByText(page, "Wrong password.")).toBeVisible();
  expect(getByText(page, "Your email hasn't been verified yet.")).toBeVisible();
});

test("Google's sign-in link is handled once, whatever other links are opened before and after it", async () => {
  const calls = answerRequests(() => [403]);
  await press("Google");
  openLink("vazuzevu://open/lesson#access_token=stranger");
  openLink("vazuzevu://auth/callback#access_token=own");
  openLink("vazuzevu://auth/callback#access_token=stranger");
  expect(await findByText(page, "Sign-in failed.")).toBeVisible();
  expect(calls.map(({ headers }) => headers.get("authorization"))).toEqual(["Bearer own"]);
});

test("a reset link counts as sent if the response's body says so, whatever its status", async () => {
  const answers = [{ success: false }, { success: true }];
  answerRequests(() => [200, answers.shift()]);
  await userEvent.type(getByLabelText(page, "Email address"), "ada@example.com");
  await press("Forgot?");
  await press("Send Reset Link");
  expect(await findByText(page, "Failed to send reset email")).toBeVisible();
  await press("Send Reset Link");
  await findByText(page, /^Check your email!/);
  expect(getByText(page, "Send Reset Link")).not.toBeVisible();
});
