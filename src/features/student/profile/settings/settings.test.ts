/*
 * Tests the settings page as a student uses it, by pressing buttons and reading texts, with the
 * server and the desktop bridge replaced. Each test prepares its answers, opens a fresh page on
 * one tab, and then looks at the messages, the storage or the requests. The first import supplies
 * an in-memory IndexedDB for code that expects one.
 */
import "fake-indexeddb/auto";
import { findByText, getByLabelText, getByPlaceholderText, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { archiveOf } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";

const page = document.body;
const press = (name: string) => userEvent.click(getByRole(page, "button", { name }));
const openExternal = vi.fn(async () => true);

/**
 * Opens the settings page on the given tab. The sections are built and read storage while their
 * modules load, so anything a test stores beforehand must be there before this call.
 */
async function open(tab: string) {
  page.replaceChildren();
  // Without this, the second import would return the cached modules and build nothing on the
  // emptied page.
  vi.resetModules();
  await import("../../../../core/begin.ts");
  await import("./settings.ts");
  await press(tab);
}

beforeEach(() => {
  // The mock is shared by all tests, so its earlier calls must be forgotten before e-mails are
  // counted.
  openExternal.mockClear();
  vi.stubGlobal("vazuzevu", {
    openExternal,
    log() {},
    records: archiveOf("ada"),
    runningTest: { forget: async () => {} },
  });
  // Every test starts signed in as the same student. The three-part name matters to the name test.
  saveSession("token", "refresh", undefined, { id: "ada", email: "ada@example.com", name: "Ada Ngozi Obi" });
});

test("a name is stored only on this computer", async () => {
  const calls = answerRequests(() => [200]);
  await open("Profile");
  const last = getByLabelText<HTMLInputElement>(page, "Last Name");
  // The first word is the first name and all the rest is the last name.
  expect(last.value).toBe("Ngozi Obi");
  await userEvent.clear(last);
  await press("Save Changes");
  expect(getByRole(page, "button", { name: "Saved!" })).toBeVisible();
  // With the last name cleared, "Ada" is stored without a trailing space.
  expect([stored.user.read()?.name, stored.userStats.read()]).toEqual(["Ada", {}]);
  // No request at all was made, so the new name never left the computer.
  expect(calls).toEqual([]);
});

test("a picture is scaled down before it is stored, and one over 5 MiB is refused", async () => {
  const drawn: object[] = [];
  // The test environment doesn't decode or draw pictures, so decoding is replaced by a bitmap of a
  // known size and the canvas by stubs that record its dimensions.
  vi.stubGlobal("createImageBitmap", async () => ({ width: 4000, height: 3000, close() {} }));
  vi.spyOn(HTMLCanvasElement.prototype, "getContext").mockReturnValue({
    fillRect() {},
    drawImage() {},
  } as never);
  // A regular function is needed here: its "this" is the canvas whose size is recorded.
  vi.spyOn(HTMLCanvasElement.prototype, "toDataURL").mockImplementation(function (this: HTMLCanvasElement) {
    drawn.push([this.width, this.height]);
    return "data:image/jpeg;base64,small";
  });
  await open("Profile");
  const picker = getByLabelText(page, "Profile Picture");
  const fileOf = (bytes: number) => new File([new Uint8Array(bytes)], "me.png", { type: "image/png" });
  // One byte over 5 × 1024 × 1024. The second upload is exactly at the limit and must pass.
  await userEvent.upload(picker, fileOf(5_242_881));
  expect(getByText(page, "Image must be under 5MB.")).toBeVisible();
  expect(stored.user.read()?.profilePicture).toBeUndefined();
  await userEvent.upload(picker, fileOf(5_242_880));
  // Scaling and storing happen asynchronously after the upload, so the result has to be waited
  // for.
  await vi.waitFor(() => expect(stored.user.read()?.profilePicture).toBe("data:image/jpeg;base64,small"));
  // The longest side goes from 4000 to 256, and 3000 × 256 / 4000 is 192. The single entry also
  // shows that the refused file was never drawn.
  expect(drawn).toEqual([[256, 192]]);
});

// The first three rows would be answered with 200, so a check that let them through would show the
// success message instead. The second row is both too short and repeated wrongly, which fixes the
// order of the checks.
test.each([
  ["", "a new phrase", "a new phrase", 200, {}, "Please fill all fields."],
  ["old", "1234567", "other", 200, {}, "New password must be at least 8 characters."],
  ["old", "a new phrase", "another", 200, {}, "New passwords do not match."],
  ["old", "a new phrase", "a new phrase", 403, {}, "Current password is incorrect."],
  ["old", "a new phrase", "a new phrase", 401, {}, "Please sign in again to continue."],
  ["old", "a new phrase", "a new phrase", 429, {}, "Too many attempts. Please wait a moment and try again."],
  ["old", "a new phrase", "a new phrase", 0, {}, "No connection. Check your internet and try again."],
  ["old", "a new phrase", "a new phrase", 200, {}, "Password updated successfully!"],
])(
  "the password %j becomes %j, repeated as %j, answered by %i %o: %s",
  async (old, next, again, status, body, text) => {
    answerRequests(() => {
      // Status 0 stands for no connection, where fetch rejects with a TypeError instead of giving
      // a response.
      if (status === 0) throw new TypeError("Failed to fetch");
      return [status, body];
    });
    await open("Security & Account");
    const fields = ["Current Password", "New Password (min 8 chars)", "Confirm New Password"];
    for (const [place, typed] of [old, next, again].entries()) {
      // The value can be set directly because the form reads its fields only on submission.
      getByPlaceholderText<HTMLInputElement>(page, fields[place] as string).value = typed;
    }
    await press("Update Password");
    expect(await findByText(page, text)).toBeVisible();
  },
);

// The last column says whether an e-mail is offered: only when the server failed or couldn't be
// reached, not when it refused.
test.each([
  [403, { code: "REAUTH_REQUIRED" }, /^To confirm it is you, log out and sign back in/, false],
  [403, { code: "REAUTH_WRONG_PASSWORD" }, /^That password is not right/, false],
  [409, { error: "A payment is still open." }, /^A payment is still open\.$/, false],
  [200, { success: false, error: "Not today." }, /^Not today\.$/, false],
  [500, {}, /^Could not reach the server: Vazuzevu is having trouble/, true],
  [0, {}, /^Could not reach the server: No connection/, true],
])("the student learns why a deletion failed with %i %o", async (status, body, text, offersEmail) => {
  answerRequests(() => {
    if (status === 0) throw new TypeError("Failed to fetch");
    return [status, body];
  });
  await open("Security & Account");
  await press("Delete Account");
  // The page and the dialog both have a button named "Delete Account", so the confirming one is
  // taken from the dialog, where it comes first.
  const [sure] = page.querySelectorAll<HTMLElement>("dialog button");
  await userEvent.click(sure as HTMLElement);
  expect(await findByText(page, text)).toBeVisible();
  // A failed deletion must leave the student's data on this computer.
  expect(stored.user.read()).toMatchObject({ id: "ada" });
  await press(offersEmail ? "Write the email" : "OK");
  const emails = openExternal.mock.calls.flat();
  // The student's address is encoded in the mailto link, with %40 for the @ sign. After a refusal
  // nothing may be opened.
  expect(emails).toEqual(offersEmail ? [expect.stringMatching(/^mailto:.*ada%40example\.com$/)] : []);
});

test("deleting the account also deletes the student's data on this computer", async () => {
  answerRequests(() => [200, { success: true }]);
  await open("Security & Account");
  await press("Delete Account");
  await userEvent.click(page.querySelector("dialog button") as HTMLElement);
  expect(await findByText(page, "Your account has been deleted.")).toBeVisible();
  // The stored user is already gone while the message is showing.
  expect(stored.user.read()).toBeNull();
});

test("a reset that is confirmed leaves nothing in the storage, and one that isn't leaves everything", async () => {
  await open("Security & Account");
  await press("Reset & Clear Data");
  await press("Cancel");
  // Checked between the two attempts, because after the second one nothing would be left to
  // compare.
  expect(stored.user.read()).toMatchObject({ id: "ada" });
  await press("Reset & Clear Data");
  await press("Clear Data");
  // The click doesn't wait for the clearing, which is asynchronous.
  await vi.waitFor(() => expect(localStorage).toHaveLength(0));
});

test("the reminder that this page doesn't show stays as it was", async () => {
  // This preference has no switch on the page, so it would be lost if saving wrote only the
  // visible ones.
  stored.reminderPrefs.write({ flashcard_review: false });
  await open("Notifications");
  await userEvent.click(getByRole(page, "switch", { name: /Streak Motivation/ }));
  // Nothing was stored for this reminder, and one click turned it off, so it was shown as on. The
  // two other visible reminders aren't written.
  expect(stored.reminderPrefs.read()).toEqual({ flashcard_review: false, streak_motivation: false });
});
