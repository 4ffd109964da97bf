import { execFile } from "node:child_process";
import { open, readdir, readFile, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { promisify } from "node:util";
import { readJsonFile } from "../../read-json-file.ts";
import type { Connection } from "../connection.ts";
import type { Services } from "../interface.ts";
import type { PageLinkToMain } from "../page-link.ts";

/** The system's file dialogs: the browser opens them for a file field and for a download. */
export function fileDialogs(
  browser: () => Connection,
  link: PageLinkToMain,
  profile: string,
): Pick<Services, "openDialog" | "saveFile"> {
  return {
    async openDialog({ filters }) {
      const accept = filters.flatMap(({ extensions }) => extensions.map((extension) => `.${extension}`));
      const { page, result } = await link.havePage("chooseFile", accept.join(","));
      if (!result.objectId) return null;
      return (await page.ask("DOM.getFileInfo", { objectId: result.objectId })).path;
    },

    async saveFile({ defaultName, content }) {
      link.offerFile(Buffer.from(content));
      await link.havePage("fetchFile");
      const end = endOfNextDownload(browser());
      await link.havePage("offerDownload", defaultName);
      const download = await end;
      if (download === "dialog closed") return { success: false };
      if (download === "failed") {
        void removeUnfinished(profile, Buffer.from(content)).catch(() => {});
        throw new Error("The file could not be saved. Free some space, or choose another place.");
      }
      await settle(download.path);
      return { success: true, filePath: download.path };
    },
  };
}

/** Waits until the file is on the disk: students remove the USB stick as soon as the page says "saved". */
async function settle(path: string | undefined) {
  // If the path is unknown, everything is written. Windows lacks this command, but doesn't delay writing to a stick.
  if (!path) return void (await promisify(execFile)("sync").catch(() => {}));
  const file = await open(path, "r+");
  await file.sync().finally(() => file.close());
}

/** Older browsers such as Chromium 120 don't tell the path. */
type EndOfDownload = { path?: string } | "dialog closed" | "failed";

/**
 * Returns how the download ended. While the dialog is open, the browser writes to its own folder; then it moves the
 * file and reports progress once more. It calls both a cancelled dialog and a failed move "canceled", but only the
 * failure comes right after a progress report.
 */
function endOfNextDownload(browser: Connection) {
  return new Promise<EndOfDownload>((resolve) => {
    let download: string | undefined;
    let lastProgressAt = 0;
    const stopBegin = browser.on("Browser.downloadWillBegin", ({ guid }) => {
      download ??= guid;
    });
    const stopProgress = browser.on("Browser.downloadProgress", ({ guid, state, filePath }) => {
      if (guid !== download) return;
      if (state === "inProgress") {
        lastProgressAt = performance.now();
        return;
      }
      stopBegin();
      stopProgress();
      if (state === "completed") return resolve({ path: filePath });
      resolve(performance.now() - lastProgressAt < SAME_MOMENT_MS ? "failed" : "dialog closed");
    });
  });
}

/** Both reports come within 40 ms (measured); nobody cancels a dialog that fast. */
const SAME_MOMENT_MS = 300;

/** Removes the partial file that the browser leaves on a full disk or stick. */
async function removeUnfinished(profile: string, content: Buffer) {
  await pause(PREFERENCES_DELAY_MS, undefined, { ref: false });
  const preferences = readJsonFile<Preferences>(join(profile, "Default", "Preferences"));
  const folder = preferences?.savefile?.default_directory;
  if (!folder) return;
  for (const name of await readdir(folder)) {
    const path = join(folder, name);
    // Other browsers use this file ending, too.
    if (name.endsWith(".crdownload") && (await isBeginningOf(content, path))) await rm(path);
  }
}

/** The chosen folder is only in the browser's preferences file, which it writes at most every ten seconds. */
const PREFERENCES_DELAY_MS = 11_000;

interface Preferences {
  savefile?: { default_directory?: string };
}

async function isBeginningOf(content: Buffer, path: string) {
  const { size } = await stat(path);
  return size <= content.length && content.subarray(0, size).equals(await readFile(path));
}
