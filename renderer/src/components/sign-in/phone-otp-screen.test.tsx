import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { studentName } from "~/lib/account/student.ts";
import { replacePage } from "~/lib/navigation/load-page.ts";
import { stored } from "~/lib/storage/stored.ts";
import { PhoneOtpScreen } from "./phone-otp-screen.tsx";

vi.mock("~/lib/navigation/load-page.ts", { spy: true });

const PHONE = "+2348031234567";
const SESSION = { accessToken: "token", refreshToken: "refresh" };

type Answers = Record<string, readonly [number, object?]>;

/** Simulates a server that sends codes. `answers` replaces its responses by path. */
function serve(answers: Answers) {
  return answerRequests(
    ({ path }) =>
      ({
        "/auth/otp/capabilities": [200, { smsAvailable: true }] as const,
        "/auth/otp/request": [200, {}] as const,
        ...answers,
      })[path] ?? [200, { profile: null }],
  );
}

async function enterNumber(number = "0803 123 4567") {
  renderPage(<PhoneOtpScreen />);
  await screen.findByRole("button", { name: /^(Send code|Continue)$/, busy: false });
  await userEvent.type(screen.getByLabelText("Phone number"), `${number}{Enter}`);
}

/** Expects a new document, so that no data of the previous student stays in memory. */
const expectNextPage = (path: string) =>
  waitFor(() => expect(replacePage).toHaveBeenCalledExactlyOnceWith(path));

test("a returning student who signs in by phone is greeted by name", async () => {
  const user = { id: "amara", name: "Amara Okafor" };
  const calls = serve({ "/auth/otp/verify": [200, { ...SESSION, user }] });
  await enterNumber();
  await screen.findByText(/You can resend in 45s/);
  await userEvent.click(screen.getByLabelText("Verification code"));
  await userEvent.paste("123 456 78");
  await expectNextPage("/education-stage");

  const checks = calls.filter(({ path }) => path === "/auth/otp/verify");
  expect(checks.map(({ body }) => body)).toEqual([{ phone: PHONE, code: "123456" }]);
  expect(studentName()).toBe("Amara Okafor");
  expect(stored.user.read()).toMatchObject({ id: "amara", fullName: "Amara Okafor", phone: PHONE });
});

test.each<[string, Answers]>([
  [
    "no codes can be sent after all",
    {
      "/auth/otp/request": [400, { code: "SMS_UNAVAILABLE" }],
      "/auth/otp/capabilities": [200, { smsAvailable: true, directPhoneLogin: true }],
    },
  ],
  ["the number alone is enough", { "/auth/otp/capabilities": [200, { smsAvailable: false }] }],
])(
  "a new student is signed in without a code if %s, and continues with their role",
  async (_when, answers) => {
    serve({ ...answers, "/auth/otp/direct": [200, { ...SESSION, user: { id: "new", name: "" } }] });
    await enterNumber();
    await expectNextPage("/profile-complete");
    expect(stored.role.read()).toBe("student");
  },
);

test("once the server has required a code, the page sends codes, even if the first one fails", async () => {
  const answers: Answers = {
    "/auth/otp/capabilities": [200, { smsAvailable: false }],
    "/auth/otp/direct": [403, { code: "PHONE_LOGIN_REQUIRES_OTP" }],
    "/auth/otp/request": [500, { error: "No messages at the moment." }],
  };
  const calls = serve(answers);
  await enterNumber();
  expect(await screen.findByText("No messages at the moment.")).toBeVisible();
  expect(screen.getByText(/We'll text you a 6-digit code/)).toBeVisible();
  answers["/auth/otp/request"] = [200, {}];
  await userEvent.click(screen.getByRole("button", { name: "Send code" }));
  expect(await screen.findByText(/We sent a 6-digit code to 0803 123 4567/)).toBeVisible();
  expect(calls.filter(({ path }) => path === "/auth/otp/direct")).toHaveLength(1);
  await userEvent.click(screen.getByRole("button", { name: "Change number" }));
  expect(screen.getByLabelText("Phone number")).toHaveValue("0803 123 4567");
});

test("a new code starts with an empty field", async () => {
  serve({ "/auth/otp/request": [200, { resendAfterSeconds: 1 }] });
  await enterNumber();
  const field = await screen.findByLabelText("Verification code");
  await userEvent.type(field, "123");
  await userEvent.click(await screen.findByRole("button", { name: "Resend code" }));
  await waitFor(() => expect(field).toHaveValue(""));
});

test("a code that was already sent can be used, and a wrong code can be corrected", async () => {
  const cooldown = { code: "OTP_COOLDOWN", error: "We just sent a code.", retryAfterSeconds: 30 };
  serve({
    "/auth/otp/request": [429, cooldown],
    "/auth/otp/verify": [400, { error: "That code is not right." }],
  });
  await enterNumber();
  expect(await screen.findByRole("alert")).toHaveTextContent("We just sent a code.");
  expect(screen.getByText(/You can resend in 30s/)).toBeVisible();
  const field = screen.getByLabelText("Verification code");
  await userEvent.type(field, "111111");
  expect(await screen.findByText("That code is not right.")).toBeVisible();
  expect(field).toHaveValue("");
  expect(field).toHaveFocus();
});

test("a number that is changed while its code is checked signs nobody in", async () => {
  let answer = (_session: readonly [number, object]) => {};
  const calls = answerRequests(({ path }) => {
    if (path === "/auth/otp/verify") return new Promise((done) => (answer = done));
    return [200, path === "/auth/otp/capabilities" ? { smsAvailable: true } : {}];
  });
  await enterNumber();
  await userEvent.type(await screen.findByLabelText("Verification code"), "123456");
  await userEvent.click(screen.getByRole("button", { name: "Change number" }));
  answer([200, { ...SESSION, user: { id: "stranger" } }]);
  await waitFor(() => expect(calls.at(-1)?.path).toBe("/auth/logout"));
  expect(await screen.findByRole("button", { name: "Send code", busy: false })).toBeVisible();
  expect(screen.queryByRole("alert")).toBeNull();
  expect(stored.user.read()).toBeNull();
});
