/*
 * Collects the student's progress from storage into one JSON text and hands it to the desktop
 * bridge, or to a browser download where the bridge offers no saveFile.
 */
import { bridge } from "~/lib/bridge.ts";
import { stored } from "~/lib/storage/stored.ts";

/** Returns where the student's progress was saved, or null if the dialog was closed. Throws if saving fails. */
export async function saveBackup(now = new Date()) {
  const data = JSON.stringify(localBackup(now), null, 2);
  // The date is the UTC day: 2026-10-05T08:00:00.000Z gives vazuzevu-backup-2026-10-05.json.
  const defaultName = `vazuzevu-backup-${now.toISOString().slice(0, 10)}.json`;
  const save = bridge()?.saveFile;
  if (!save) return offerDownload(defaultName, data);
  const filters = [{ name: "JSON Backup", extensions: ["json"] }];
  const { success, filePath } = await save({ data, defaultName, filters });
  if (!success) return null;
  return filePath ? `Backup saved to ${filePath}` : "Backup saved.";
}

function offerDownload(download: string, data: string) {
  const href = URL.createObjectURL(new Blob([data], { type: "application/json" }));
  Object.assign(document.createElement("a"), { href, download }).click();
  URL.revokeObjectURL(href);
  return "Backup downloaded";
}

/**
 * Other storage keys are included only if they begin with kwl_ or library_progress_, which keeps
 * the session token out of the file. A new kind of progress has to be added here.
 */
const localBackup = (now: Date) => ({
  exportedAt: now.toISOString(),
  [stored.userStats.key]: stored.userStats.read(),
  [stored.testHistory.key]: stored.testHistory.read(),
  [stored.lastTestResult.key]: stored.lastTestResult.read(),
  [stored.contentVersions.key]: stored.contentVersions.read(),
  ...Object.fromEntries(
    Object.keys(localStorage)
      .filter((key) => /^(kwl_|library_progress_)/.test(key))
      .map((key) => [key, readable(localStorage.getItem(key) ?? "")]),
  ),
});

function readable(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
