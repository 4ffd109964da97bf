import { findByText, getByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";

test("the place comes from the server, and the student is told if copying the code fails", async () => {
  answerRequests(() => [200, { success: true, totalJoined: 3 }]);
  const clipboardWriteText = vi.fn().mockRejectedValueOnce(new Error("refused")).mockResolvedValue(true);
  vi.stubGlobal("vazuzevu", { clipboardWriteText });
  history.replaceState(null, "", "/?referralCode=ADA7&position=1204");
  await import("./waitlist-dashboard.ts");
  const page = document.body;
  expect(await findByText(page, "#1,204")).toBeVisible();
  expect(await findByText(page, "You've helped 3 friends join — keep going!")).toBeVisible();
  const copy = () => userEvent.click(getByRole(page, "button", { name: "ADA7" }));
  await copy();
  expect(await findByText(page, "Couldn't copy — try again.")).toBeVisible();
  await copy();
  expect(await findByText(page, "Copied!")).toBeVisible();
  expect(clipboardWriteText).toHaveBeenLastCalledWith("ADA7");
});
