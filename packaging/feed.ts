import { stat, writeFile } from "node:fs/promises";
import { basename, dirname } from "node:path";
import { hashFile } from "../main/download-file.ts";
import { feedAddress } from "../main/shell/updates/feed.ts";
import type { Platform } from "./contents.ts";

/**
 * Writes the update feed for a package. The package's name must contain the version, so that the old feed matches the
 * old file while a release is being uploaded.
 */
export async function writeFeed(path: string, platform: Platform, version: string) {
  const { size } = await stat(path);
  const feed = { version, file: basename(path), size, sha512: await hashFile(path, "sha512") };
  const lines = Object.entries(feed).map(([name, value]) => `${name}: ${value}\n`);
  await writeFile(feedAddress(dirname(path), platform), lines.join(""));
}
