import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests, disconnect } from "#tests/server.ts";
import type { SyncView } from "~/lib/home/sync-view.ts";
import { saveSession } from "~/lib/session/session.ts";
import { tell } from "~/lib/tell.ts";
import { SyncSheet } from "./sync-sheet.tsx";

test.each([
  ["an error", { state: "attention", problem: "server" }],
  ["a time without a server", { state: "offline", problem: "offline" }],
])("a student can sync again after %s", async (_failure, status) => {
  saveSession("token", "refresh", undefined, { id: "ada" });
  const calls = answerRequests(() => [503]);
  const view = {
    results: 0,
    reports: 0,
    waiting: 0,
    confirmedAt: null,
    ...status,
  };
  renderPage(<SyncSheet open onOpenChange={() => {}} view={view as unknown as SyncView} />);
  const sync = () => screen.findByRole("button", { name: "Sync now" });
  await userEvent.click(await sync());
  await sync();
  const before = calls.length;
  expect(before).toBeGreaterThan(0);
  await userEvent.click(await sync());
  await sync();
  expect(calls.length).toBeGreaterThan(before);

  const warned = vi.spyOn(tell, "warning");
  disconnect();
  await userEvent.click(await sync());
  await vi.waitFor(() => expect(warned).toHaveBeenCalledWith(expect.stringContaining("no connection")));
});
