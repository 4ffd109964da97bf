import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { TRIAL_FLAG } from "#common/trial.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { PhoneDialog } from "./phone-dialog.tsx";

const PHONE = "+2348031234567";
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

function open(mode: "soft" | "required" = "soft") {
  const told = { onVerified: vi.fn(), onDismiss: vi.fn() };
  renderPage(<PhoneDialog open mode={mode} {...told} />);
  return told;
}

test("a phone number is saved after its code was entered, with the student's choice about offers", async () => {
  let isExpired = true;
  const calls = answerRequests(({ path }) =>
    path === "/account/phone/verify" && isExpired ? [400, { code: "OTP_EXPIRED" }] : [200, {}],
  );
  const { onVerified } = open();
  await userEvent.type(screen.getByRole("textbox", { name: "Phone number" }), "0803 123 4567");
  await userEvent.click(screen.getByRole("checkbox"));
  await press("Text me a code");
  const field = await screen.findByLabelText("6-digit code");
  expect(screen.getByText("Send again in 45s")).toBeVisible();
  await userEvent.type(field, "111111");
  expect(await screen.findByText("That code has expired. Ask for a new one.")).toBeVisible();
  expect(field).toHaveValue("");

  isExpired = false;
  await userEvent.type(field, "222222");
  await waitFor(() => expect(onVerified).toHaveBeenCalledWith(PHONE));
  expect(calls.at(-1)?.body).toEqual({
    phone: PHONE,
    code: "222222",
    preferences: [{ channel: "sms", category: "promotional", consent: true }],
    source: "desktop:phone_verify",
    consentVersion: "sms-promo-2026-11",
  });
});

test("in a trial, the student reads who can sign in with her phone number", () => {
  stored.featureFlags.write({ [TRIAL_FLAG]: true });
  open();
  expect(screen.getByRole("dialog")).toHaveAccessibleDescription(/anybody else who knows the number/);
});

test("a phone number that the account already has needs no code", async () => {
  answerRequests(() => [200, { alreadyVerified: true }]);
  const { onVerified } = open();
  await userEvent.type(screen.getByRole("textbox", { name: "Phone number" }), "0803 123 4567{Enter}");
  await waitFor(() => expect(onVerified).toHaveBeenCalledWith(PHONE));
});

test("the student can decline an optional phone number, but not a required one", async () => {
  const soft = open("soft");
  await userEvent.keyboard("{Escape}");
  expect(soft.onDismiss).toHaveBeenCalled();
});

test("if a phone number is required, the student can only add one or sign out", async () => {
  const { onDismiss } = open("required");
  await userEvent.keyboard("{Escape}");
  expect(onDismiss).not.toHaveBeenCalled();
  expect(screen.queryByRole("button", { name: "Close" })).toBeNull();
  expect(screen.getByRole("button", { name: "Sign out instead" })).toBeVisible();
});
