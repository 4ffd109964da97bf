import { chmodSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, expect, test, vi } from "vitest";
import { emptyFolder } from "../../tests/empty-folder.ts";
import type { ShellOptions } from "./interface.ts";
import { createShell } from "./shell.ts";

/** A fake browser that is still starting: it writes its process id into a file, and ends when it is asked to. */
const STARTING = `#!${process.execPath}
const fs = require("node:fs");
fs.writeFileSync(__filename + ".id", String(process.pid));
const message = Buffer.alloc(65536);
while (fs.readSync(3, message) && !message.includes("Browser.close"));
`;

afterEach(() => vi.unstubAllEnvs());

test("quitting ends a browser that is still starting: otherwise the next start would fail", async () => {
  const userData = emptyFolder();
  const executable = join(userData, "chromium");
  writeFileSync(executable, STARTING);
  chmodSync(executable, 0o755);
  vi.stubEnv("VAZUZEVU_BROWSER", executable);
  const shell = createShell({ userData, headless: true } as ShellOptions);

  void shell.start();
  const id = await vi.waitFor(
    () => Number(readFileSync(`${executable}.id`, "utf8") || expect.fail()),
    10_000,
  );
  await shell.quit();
  expect(() => process.kill(id, 0)).toThrow("ESRCH");
});
