import { findByLabelText, findByText, getByLabelText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";

const openPage = vi.hoisted(() => vi.fn());
vi.mock("../../../core/open-page.ts", () => ({ openPage }));

const page = document.body;
const NO_PROFILE = [200, { profile: null }] as const;
const SESSION = { accessToken: "token", refreshToken: "refresh", user: { id: "ada", name: "Ada Obi" } };
const enterNumber = (text: string) => userEvent.type(getByLabelText(page, "Phone Number"), `${text}{Enter}`);

beforeEach(async () => {
  openPage.mockClear();
  page.replaceChildren();
  vi.resetModules();
  await import("./phone-otp.ts");
});

test("the number is sent as typed, and the response's body decides about success, not its status", async () => {
  const answers = [
    { success: false, error: "This number is blocked." },
    { success: true, ...SESSION },
  ];
  const calls = answerRequests(({ path }) => (path === "/profile" ? NO_PROFILE : [200, answers.shift()]));
  await enterNumber("0812 345 6");
  expect(await findByText(page, "Enter a valid Nigerian phone number.")).toBeVisible();
  await enterNumber("789");
  expect(await findByText(page, "This number is blocked.")).toBeVisible();
  expect(localStorage.getItem("vazuzevu_token")).toBeNull();
  await enterNumber("");
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledWith("profileComplete"));
  const sent = calls.flatMap(({ body }) => body ?? []);
  expect(sent).toEqual([{ phone: "08123456789" }, { phone: "08123456789" }]);
  expect(localStorage.getItem("vazuzevu_role")).toBe("student");
});

test("nobody gets into the account of a number without the code that was sent to it", async () => {
  const codes: [number, object][] = [
    [200, { resendAfterSeconds: 1 }],
    [503, { error: "Please wait a moment." }],
    [200, { resendAfterSeconds: 30 }],
  ];
  const calls = answerRequests(({ path, body }) => {
    if (path === "/auth/otp/direct") return [403, { code: "PHONE_LOGIN_REQUIRES_OTP" }];
    if (path === "/auth/otp/request") return codes.shift() ?? [500];
    if (path === "/profile") return NO_PROFILE;
    const isRight = (body as { code: string }).code === "123456";
    return isRight ? [200, SESSION] : [400, { error: "That code is not right." }];
  });
  await enterNumber("08123456789");
  const code = await findByLabelText(page, "Verification code");
  await userEvent.click(await findByText(page, "Resend code"));
  expect(await findByText(page, "Please wait a moment.")).toBeVisible();
  await userEvent.click(await findByText(page, "Resend code"));
  expect(await findByText(page, "Resend code in 30s")).toBeDisabled();
  await userEvent.type(code, "111111{Enter}");
  expect(await findByText(page, "That code is not right.")).toBeVisible();
  expect(localStorage.getItem("vazuzevu_token")).toBeNull();
  await userEvent.type(code, "123456{Enter}");
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledWith("profileComplete"));
  expect(calls.findLast(({ body }) => body)?.body).toEqual({ phone: "+2348123456789", code: "123456" });
});

test.each([
  ["here", ["ada"], null],
  ["on another computer", [], { examTracks: [{ examType: "JAMB" }], subjects: ["Physics"] }],
])("a student who has completed the set-up %s isn't asked again", async (_where, finishedHere, profile) => {
  stored.setupCompleteUsers.write(finishedHere);
  answerRequests(({ path }) => [200, path === "/profile" ? { profile } : { success: true, ...SESSION }]);
  await enterNumber("08123456789");
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledWith("home"));
});
