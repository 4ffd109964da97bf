import { act, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import type { SyncView } from "~/lib/home/sync-view.ts";
import { saveSession } from "~/lib/session/session.ts";
import { syncStore } from "~/lib/sync-store.ts";
import { SyncSheet } from "./sync-sheet.tsx";

test("a student can sync again after an error, but not offline", async () => {
  saveSession("token", "refresh", undefined, { id: "ada" });
  const calls = answerRequests(() => [503]);
  const nothing = { items: [], waiting: 0, refused: 0, confirmedAt: null };
  const view = (state: SyncView["state"]): SyncView => ({ ...nothing, state, problem: "server" });
  const { rerender } = renderPage(<SyncSheet open onOpenChange={() => {}} view={view("attention")} />);
  const sync = () => screen.findByRole("button", { name: "Sync now" });
  await userEvent.click(await sync());
  await sync();
  const before = calls.length;
  expect(before).toBeGreaterThan(0);
  await userEvent.click(await sync());
  await sync();
  expect(calls.length).toBeGreaterThan(before);

  // On Wi-Fi without data, nobody but the student may know that the data is back.
  rerender(<SyncSheet open onOpenChange={() => {}} view={view("offline")} />);
  expect(await sync()).toBeEnabled();
  act(() => syncStore.getState().setOnline(false));
  expect(await sync()).toBeDisabled();
});
