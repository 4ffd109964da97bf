import { mkdirSync } from "node:fs";
import { rm } from "node:fs/promises";
import { join } from "node:path";
import { sizeOf } from "../../download-file.ts";

/*
 * Where a subject's package lies on its way into the question bank. Every slug that comes here has
 * passed `isValidSlug`, so no name can lead out of the folder.
 */

function downloadDir(userData: string) {
  const folder = join(userData, "downloads");
  mkdirSync(folder, { recursive: true });
  return folder;
}

export const finalPath = (userData: string, slug: string) => join(downloadDir(userData), `${slug}.vazupkg`);
export const partPath = (userData: string, slug: string) => `${finalPath(userData, slug)}.part`;

/** How many bytes of an interrupted download are here already. */
export const resumeOffset = (userData: string, slug: string) => sizeOf(partPath(userData, slug));

export async function cleanupPackage(userData: string, slug: string) {
  await rm(partPath(userData, slug), { force: true });
  await rm(finalPath(userData, slug), { force: true });
}
