import { open } from "node:fs/promises";
import type { Connection } from "../connection.ts";
import type { Services } from "../interface.ts";
import type { PageLinkToMain } from "../page-link.ts";

/** The system's own dialogs, which the browser shows for a file field and for a download. */
export function fileDialogs(
  browser: () => Connection,
  link: PageLinkToMain,
): Pick<Services, "openDialog" | "saveFile"> {
  return {
    async openDialog({ filters }) {
      const accept = filters.flatMap(({ extensions }) => extensions.map((extension) => `.${extension}`));
      const { page, result } = await link.havePage("chooseFile", accept.join(","));
      if (!result.objectId) return null;
      return (await page.ask("DOM.getFileInfo", { objectId: result.objectId })).path;
    },

    async saveFile({ defaultName, content }) {
      const place = placeOfNextDownload(browser());
      await link.havePage("offerDownload", defaultName, content);
      const path = await place;
      if (path) await settle(path);
      return path;
    },
  };
}

/** Students pull the stick out as soon as the page says that it is saved. */
async function settle(path: string) {
  const file = await open(path, "r+");
  await file.sync().finally(() => file.close());
}

function placeOfNextDownload(browser: Connection) {
  return new Promise<string | null>((resolve) => {
    let download: string | undefined;
    const stopBegin = browser.on("Browser.downloadWillBegin", ({ guid }) => {
      download ??= guid;
    });
    const stopProgress = browser.on("Browser.downloadProgress", ({ guid, state, filePath }) => {
      if (guid !== download || state === "inProgress") return;
      stopBegin();
      stopProgress();
      resolve(state === "completed" ? (filePath ?? null) : null);
    });
  });
}
