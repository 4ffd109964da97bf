import type { Connection } from "../connection.ts";
import type { Services } from "../interface.ts";
import type { PageLinkToMain } from "../page-link.ts";

/** The system's own dialogs, which the browser shows for a file field and for a download. */
export function fileDialogs(
  browser: () => Connection,
  link: PageLinkToMain,
): Pick<Services, "openDialog" | "saveDialog"> {
  return {
    async openDialog({ filters }) {
      const accept = filters.flatMap(({ extensions }) => extensions.map((extension) => `.${extension}`));
      const { page, result } = await link.havePage("chooseFile", accept.join(","));
      if (!result.objectId) return null;
      return (await page.ask("DOM.getFileInfo", { objectId: result.objectId })).path;
    },

    /** The dialog belongs to a download of nothing; the caller then writes the file at the place it answers. */
    async saveDialog({ defaultName }) {
      const place = placeOfNextDownload(browser());
      await link.havePage("offerDownload", defaultName);
      return place;
    },
  };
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
