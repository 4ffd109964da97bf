import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";
import { waitlistShareText } from "~/lib/waitlist.ts";
import { WaitlistDashboardScreen } from "./waitlist-dashboard-screen.tsx";
import { WaitlistScreen } from "./waitlist-screen.tsx";

const join = () => userEvent.click(screen.getByRole("button", { name: "Join the Waitlist" }));

test("the waitlist request includes the student's stored data, and its body decides about success", async () => {
  saveSession("token", "refresh", undefined, { id: "ada", phone: "+2348031234567", state: "Kano" });
  const calls = answerRequests(() => [409, { success: true, referralCode: "ADA7" }]);
  const { address } = renderPage(<WaitlistScreen />);
  await join();
  await waitFor(() =>
    expect(address()).toBe("/waitlist-dashboard?referralCode=ADA7&position=1&stage=Early%20Learner"),
  );
  const body = { phoneOrEmail: "+2348031234567", requestedStage: "Early Learner", state: "Kano" };
  expect(calls.map((call) => call.body)).toEqual([body]);
});

test("the waitlist form needs an email or phone number, and a failed request can be retried", async () => {
  const calls = answerRequests(() => [200, { success: false }]);
  renderPage(<WaitlistScreen />);
  await userEvent.type(screen.getByPlaceholderText("Phone number or email"), "  ");
  await join();
  expect(screen.getByRole("alert")).toHaveTextContent("Enter your phone number or email to join.");
  expect(calls).toEqual([]);
  await userEvent.type(screen.getByPlaceholderText("Phone number or email"), "ada@example.com");
  await join();
  expect(await screen.findByText("Failed to join")).toBeVisible();
  expect(screen.getByRole("button", { name: "Join the Waitlist" })).toBeEnabled();
});

test("the waitlist position follows the server and keeps values that the server omits", async () => {
  answerRequests(() => [200, { success: true, totalJoined: 1 }]);
  const clipboardWriteText = vi.fn(async () => {});
  vi.stubGlobal("vazuzevu", { clipboardWriteText });
  renderPage(<WaitlistDashboardScreen />, { path: "/?referralCode=ADA7&position=1204" });
  expect(await screen.findByText("You've helped 1 friend join — keep going!")).toBeVisible();
  expect(screen.getByText("#1,204")).toBeVisible();
  await userEvent.click(screen.getByRole("button", { name: /ADA7/ }));
  expect(clipboardWriteText).toHaveBeenCalledWith("ADA7");
  expect(waitlistShareText("ADA7", "")).toMatch(
    /^I just joined the waitlist for Vazuzevu — .*\n\n.*\?ref=ADA7$/s,
  );
});
