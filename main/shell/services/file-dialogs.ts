import { open, readdir, readFile, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { readJsonFile } from "../../read-json-file.ts";
import type { Connection } from "../connection.ts";
import type { Services } from "../interface.ts";
import type { PageLinkToMain } from "../page-link.ts";

/** The system's own dialogs, which the browser shows for a file field and for a download. */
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
      const end = endOfNextDownload(browser());
      await link.havePage("offerDownload", defaultName, content);
      const download = await end;
      if (download === "dialog closed") return null;
      if (download === "failed") {
        void removeUnfinished(profile, Buffer.from(content)).catch(() => {});
        throw new Error("The file could not be saved. Free some space, or choose another place.");
      }
      await settle(download.path);
      return download.path;
    },
  };
}

/** Students pull the stick out as soon as the page says that it is saved. */
async function settle(path: string) {
  const file = await open(path, "r+");
  await file.sync().finally(() => file.close());
}

type EndOfDownload = { path: string } | "dialog closed" | "failed";

/**
 * The browser writes a download to its own folder while the dialog is open, and moves it once a place was chosen. It
 * reports progress again after the move, also when that fails; both a failure and a closed dialog are "canceled".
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
      if (filePath) return resolve({ path: filePath });
      resolve(performance.now() - lastProgressAt < SAME_MOMENT_MS ? "failed" : "dialog closed");
    });
  });
}

/** The two reports were up to 40 ms apart; nobody reads and closes a dialog in this time. */
const SAME_MOMENT_MS = 300;

/** On a full stick the browser leaves what it had copied until then. */
async function removeUnfinished(profile: string, content: Buffer) {
  await pause(PREFERENCES_DELAY_MS, undefined, { ref: false });
  const preferences = readJsonFile<Preferences>(join(profile, "Default", "Preferences"));
  const folder = preferences?.savefile?.default_directory;
  if (!folder) return;
  for (const name of await readdir(folder)) {
    const path = join(folder, name);
    // Other browsers' downloads have such names, too.
    if (name.endsWith(".crdownload") && (await isBeginningOf(content, path))) await rm(path);
  }
}

/** Only there the browser says which folder was chosen, and it writes them at most every ten seconds. */
const PREFERENCES_DELAY_MS = 11_000;

interface Preferences {
  savefile?: { default_directory?: string };
}

async function isBeginningOf(content: Buffer, path: string) {
  const { size } = await stat(path);
  return size <= content.length && content.subarray(0, size).equals(await readFile(path));
}
