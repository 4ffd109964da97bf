import { rmSync, utimes, writeFileSync } from "node:fs";
import { join } from "node:path";
import { groups } from "../contract.ts";
import { type Application, serve } from "./application.ts";
import type { RunSettings } from "./run-settings.ts";

/**
 * The AppImage's launcher creates this empty file in the application's folder at each start. If it is still there at the
 * next one, the launcher looks for lost and damaged files, and unpacks the application anew if there are any.
 */
const MARK = "needs-check";

export function registerLauncherCheck({ shell, folder }: Application, { appImage }: Partial<RunSettings>) {
  const mark = join(folder, MARK);
  let hasFailed = false;
  // If no page has shown, this run now looks for an update. While the file is new, the launcher would take it for a start
  // that is under way, and check nothing. Otherwise, the file is gone.
  shell.on("all-windows-closed", () => utimes(mark, 0, 0, () => {}));
  serve(shell, groups.launcher.report, (page) => {
    // The regular checks for updates are enough if there is a page, even one that says that it has failed.
    shell.hurry();
    if (!appImage) return;
    hasFailed ||= page === "failed";
    try {
      // Not empty, as the launcher takes an empty one for a start that has shown no page.
      if (hasFailed) writeFileSync(mark, "A page has failed.");
      else rmSync(mark, { force: true });
    } catch {
      // In a folder that can't be written, the launcher can't restore anything either.
    }
  });
}
