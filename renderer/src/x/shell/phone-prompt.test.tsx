import { act, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { promptAllowedOn } from "~/lib/account/phone-prompt.ts";
import { saveSession } from "~/lib/session/session.ts";
import { PhonePrompt } from "./phone-prompt.tsx";

beforeEach(() => void vi.useFakeTimers({ shouldAdvanceTime: true }));
afterEach(() => void vi.useRealTimers());

/** Each student is one that this page has not asked yet. */
async function rest(student: string, phonePrompt: object, path = "/plan") {
  saveSession("token", "refresh", undefined, { id: student });
  const calls = answerRequests(() => [200, { smsAvailable: true, phone: { verified: false }, phonePrompt }]);
  const { unmount } = renderPage(<PhonePrompt />, { path });
  await act(() => vi.advanceTimersByTimeAsync(3000));
  return { unmount, calls };
}

test("a student is asked for a phone number once, after staying on a page", async () => {
  const { unmount, calls } = await rest("ada", { state: "soft", showNow: true });
  expect(await screen.findByRole("dialog", { name: "Add your phone number" })).toBeVisible();
  expect(calls).toContainEqual(expect.objectContaining({ path: "/account/phone/prompt-seen", body: {} }));
  await userEvent.click(screen.getByRole("button", { name: "Not now" }));
  unmount();
  const again = await rest("ada", { state: "soft", showNow: true });
  expect(again.calls).toEqual([]);
});

test.each([
  ["not now", { state: "soft", showNow: false }, "/plan"],
  ["not at all", { state: "none", showNow: true }, "/plan"],
  ["not in an exam", { state: "required", showNow: true }, "/mock"],
])("nobody is asked for a phone number: %s", async (when, phonePrompt, path) => {
  await rest(when, phonePrompt, path);
  expect(screen.queryByRole("dialog")).toBeNull();
});

test("pages where nobody is asked include those below them, not those that begin alike", () => {
  const paths = ["/mock", "/onboarding/setup", "/review/", "/reviews", "/mocks", "/"];
  expect(paths.filter(promptAllowedOn)).toEqual(["/reviews", "/mocks", "/"]);
});
