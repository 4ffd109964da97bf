import { readdir, rm, stat } from "node:fs/promises";
import { dirname, join, resolve } from "node:path";
import type { RunSettings } from "../run-settings.ts";

const AN_HOUR_MS = 60 * 60 * 1000;

/** Deletes the unpacked folders of other AppImage versions; each version unpacks itself into its own folder. */
export async function removeOldVersions({ appImage, folder }: RunSettings) {
  if (!appImage) return;
  const own = resolve(folder);
  for (const entry of await readdir(dirname(own), { withFileTypes: true })) {
    const other = join(dirname(own), entry.name);
    // A recent folder may belong to a newer version that is just being unpacked.
    const isOld = Date.now() - (await stat(other)).mtimeMs > AN_HOUR_MS;
    if (entry.isDirectory() && other !== own && isOld) await rm(other, { recursive: true, force: true });
  }
}
