import { findByText, getByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";

test("a student can try again after joining the waitlist has failed", async () => {
  saveSession("token", "refresh", undefined, { id: "ada" });
  const calls = answerRequests(() => [503, { error: "Not today." }]);
  await import("./waitlist.ts");
  const page = document.body;
  await userEvent.type(getByRole(page, "textbox", { name: "Phone number or email" }), "08123456789");
  for (const tries of [1, 2]) {
    await userEvent.click(getByRole(page, "button", { name: "Join the Waitlist" }));
    expect(await findByText(page, "Not today.")).toBeVisible();
    expect(calls).toHaveLength(tries);
  }
  expect(calls[0]?.headers.has("authorization")).toBe(false);
});
