import { act, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { Toaster } from "~/components/toaster.tsx";
import { UpdateNotices } from "./update-notices.tsx";

test("a new update message replaces the previous one, and a failed restart is shown", async () => {
  const hear: Record<string, (payload?: object) => void> = {};
  const hearing = (name: string) => (listener: () => void) => {
    hear[name] = listener;
    return () => {};
  };
  const restartAndInstall = vi.fn();
  vi.stubGlobal("vazuzevu", {
    updates: {
      onUpdateReady: hearing("ready"),
      onUpdateManual: hearing("manual"),
      onUpdateError: hearing("error"),
      restartAndInstall,
    },
  });
  renderPage(
    <>
      <UpdateNotices />
      <Toaster />
    </>,
  );
  act(() => hear.manual?.({ version: "2.1.0" }));
  expect(await screen.findByText("Vazuzevu v2.1.0 is available")).toBeVisible();
  act(() => hear.manual?.({ version: "2.2.0", lockedFolder: "/opt/exams" }));
  expect(await screen.findByText(/can't replace itself, because .+ \/opt\/exams\./)).toBeVisible();
  act(() => hear.error?.({ message: "disk full" }));
  expect(await screen.findByText("The update could not be installed")).toBeVisible();
  expect(screen.queryByText(/is available/)).toBeNull();
  expect(screen.queryByRole("button", { name: "Later" })).toBeNull();

  act(() => hear.ready?.({}));
  expect(await screen.findByText("Update ready")).toBeVisible();
  act(() => screen.getByRole("button", { name: "Restart now" }).click());
  expect(restartAndInstall).toHaveBeenCalledOnce();

  // A closing message would take this one with it, after its animation.
  act(() => hear.error?.({ message: "disk full", missingMB: 40 }));
  // Why this copy can't replace itself is only told once.
  act(() => hear.manual?.({ version: "2.2.0", lockedFolder: "/opt/exams" }));
  await act(() => new Promise((resolve) => setTimeout(resolve, 400)));
  expect(screen.getByText(/Delete files that you no longer need, at least 40 MB/)).toBeVisible();
  expect(screen.queryByRole("button", { name: "Download" })).toBeNull();
});
