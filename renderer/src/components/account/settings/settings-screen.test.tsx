import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import SettingsPage from "~/app/settings/page.tsx";
import { Link } from "~/components/link.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { SettingsScreen } from "./settings-screen.tsx";

const openExternal = vi.fn(async () => true);

beforeEach(() => {
  vi.stubGlobal("vazuzevu", { openExternal });
  saveSession("token", "refresh", undefined, { id: "ada", email: "ada@example.com", name: "Ada Obi" });
});

test("a link opens its settings section; an unknown section opens the first one", async () => {
  renderPage(<SettingsScreen section="notifications" />);
  expect(screen.getByRole("heading", { name: "Notifications" })).toBeVisible();
  renderPage(<SettingsScreen section="shoes" />);
  expect(screen.getByRole("heading", { name: "Profile" })).toBeVisible();
});

test("a link opens its section even if the settings are already open", async () => {
  const page = (
    <>
      <Link to={pathTo("settings", { section: "notifications" })}>Reminders are off</Link>
      <SettingsPage />
    </>
  );
  renderPage(page, { path: "/settings?section=appearance" });
  await userEvent.click(screen.getByText("Reminders are off"));
  expect(screen.getByRole("heading", { name: "Notifications" })).toBeVisible();
});

test("each reminder shows its time and has its own switch", async () => {
  renderPage(<SettingsScreen section="notifications" />);
  await userEvent.click(screen.getByRole("switch", { name: /Once a day, from 9 AM/ }));
  expect(stored.reminderPrefs.read()).toEqual({ daily_reminder: false });
  expect(screen.getByRole("switch", { name: /90, 60, 30 and 14 days before your exam/ })).toBeChecked();
});

test("a student who opens the backup of another Ada Obi is asked, with both addresses, and can still cancel", async () => {
  const importOpened = vi.fn(async (isConfirmed: boolean) =>
    isConfirmed ? { success: true, localState: { vazuzevu_saved_quotes: ["hers"] } } : { success: false },
  );
  const importBackup = vi.fn(async () => ({
    success: false,
    otherStudent: { account: "other", name: "Ada Obi, 0803 123 4567" },
  }));
  const query = { listInstalledSubjects: async () => [] };
  vi.stubGlobal("vazuzevu", { backup: { importBackup, importOpened }, query });
  renderPage(<SettingsScreen section="storage" />);
  const before = { ...localStorage };
  const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
  const restore = async () => {
    await press("Restore from a backup");
    await userEvent.type(screen.getByLabelText("Backup password"), "blue biro{Enter}");
    return screen.findByRole("dialog", { name: "Restore another account's backup?" });
  };
  expect(await restore()).toHaveTextContent(/\(Ada Obi, 0803 123 4567\).*\(Ada Obi, ada@example.com\)/);
  expect(importBackup).toHaveBeenCalledWith("blue biro", "ada");
  await press("Cancel");
  await waitFor(() => expect(screen.getByRole("button", { name: "Restore from a backup" })).toBeEnabled());
  expect(importOpened).toHaveBeenCalledExactlyOnceWith(false);
  expect({ ...localStorage }).toEqual(before);
  await restore();
  await press("Restore it");
  await waitFor(() => expect(stored.savedQuotes.read()).toEqual(["hers"]));
});

test("an account without a password can be deleted, by email if the server can't be reached", async () => {
  const events = Array.from({ length: 20 }, (_, day) => ({ label: `Signed in ${day}`, at: "" }));
  const calls = answerRequests(({ method }) =>
    method === "DELETE" ? [500] : [200, { signInMethods: { google: true }, events }],
  );
  renderPage(<SettingsScreen section="security" />);
  const methods = await screen.findByRole("region", { name: "How you sign in" });
  expect(within(methods).getAllByRole("listitem")).toHaveLength(1);
  expect(screen.queryByLabelText("Current password")).toBeNull();
  const activity = screen.getByRole("region", { name: "Recent activity" });
  expect(within(activity).getAllByRole("listitem")).toHaveLength(15);

  await userEvent.click(screen.getByRole("button", { name: "Delete my account" }));
  const question = screen.getByRole("dialog", { name: "Delete your account for good?" });
  await userEvent.click(within(question).getByRole("button", { name: "Delete my account" }));
  await userEvent.click(await screen.findByRole("button", { name: "Write the email" }));
  expect(calls.at(-1)).toMatchObject({ method: "DELETE", body: undefined });
  expect(openExternal).toHaveBeenCalledWith(expect.stringMatching(/^mailto:.*ada%40example\.com$/));
});

test("password errors appear below their fields", async () => {
  answerRequests(({ method }) =>
    method === "DELETE" || method === "POST"
      ? [403, { code: "REAUTH_WRONG_PASSWORD" }]
      : [200, { signInMethods: { password: true }, events: [] }],
  );
  renderPage(<SettingsScreen section="security" />);
  const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
  const current = await screen.findByLabelText("Current password");
  await press("Change password");
  expect(current).toHaveAccessibleDescription("Enter your current password.");
  await userEvent.type(current, "old");
  await userEvent.type(screen.getByLabelText("New password"), "1234567");
  await press("Change password");
  expect(current).toHaveAccessibleDescription("");
  expect(screen.getByLabelText("New password")).toHaveAccessibleDescription(/^Use at least 8 characters/);
  await userEvent.type(screen.getByLabelText("New password"), "8");
  await press("Change password");
  await waitFor(() => expect(current).toHaveAccessibleDescription(/^Your password was not changed/));
  expect(await screen.findByRole("button", { name: "Change password" })).toBeEnabled();

  await userEvent.type(screen.getByLabelText("Your password"), "wrong");
  await press("Delete my account");
  await userEvent.click(
    within(screen.getByRole("dialog")).getByRole("button", { name: "Delete my account" }),
  );
  expect(await screen.findByText("That password is not right. Nothing was deleted.")).toBeVisible();
  expect(screen.getByLabelText("Your password")).toBeInvalid();
  expect(await screen.findByRole("button", { name: "Delete my account" })).toBeEnabled();
});

test("after a phone number was added, the old answer without one isn't shown any more", async () => {
  let showNumber = () => {};
  const withNumber = new Promise<void>((done) => {
    showNumber = done;
  });
  let isAdded = false;
  answerRequests(async ({ path }) => {
    if (path === "/account/phone/request") isAdded = true;
    if (!path.startsWith("/account/identity")) return [200, { alreadyVerified: true }];
    if (isAdded) await withNumber;
    const phone = isAdded ? { e164: "+2348031234567", verified: true } : {};
    return [200, { phone, phonePrompt: { state: "none" } }];
  });
  renderPage(<SettingsScreen section="profile" />);
  await userEvent.click(await screen.findByRole("button", { name: "Add a number" }));
  await userEvent.type(screen.getByRole("textbox", { name: "Phone number" }), "0803 123 4567{Enter}");
  expect(await screen.findByRole("status", { name: "Loading" })).toBeVisible();
  expect(screen.queryByText("No number on your account yet.")).toBeNull();
  showNumber();
  expect(await screen.findByText("0803 123 4567")).toBeVisible();
});
