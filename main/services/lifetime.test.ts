import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import { fakeApplication } from "#tests/fake-application.ts";
import { endWithWindow, welcomeSecondLaunch } from "./lifetime.ts";

test.each([
  ["installs a downloaded update when the window is closed", "all-windows-closed", [], true],
  ["leaves the update to an installer or uninstaller that ends it", "second-launch", [["--quit"]], false],
])("the application %s", async (_what, event, args, installs) => {
  const exit = vi.spyOn(process, "exit").mockReturnValue(undefined as never);
  const listeners = new Map<string, (...args: unknown[]) => void>();
  const { application } = fakeApplication("");
  const installing: unknown[] = [];
  Object.assign(application.shell, {
    on: (name: string, run: () => void) => listeners.set(name, run),
    quit: async ({ installsUpdate = true } = {}) => {
      installing.push(installsUpdate);
      await nextTurn();
      // The browser's end closes the window, too.
      if (installing.length === 1) listeners.get("all-windows-closed")?.();
    },
  });
  welcomeSecondLaunch(application, endWithWindow(application));
  listeners.get(event)?.(...args);
  await vi.waitFor(() => expect(exit).toHaveBeenCalled());
  expect(installing).toEqual([installs]);
  exit.mockRestore();
});
