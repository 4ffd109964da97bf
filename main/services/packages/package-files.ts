import { mkdirSync } from "node:fs";
import { rm } from "node:fs/promises";
import { join } from "node:path";
import { sizeOf } from "../../download-file.ts";

/* Paths of downloaded packages. Callers have checked the slug with `isValidSlug`, so it can't leave the folder. */

function downloadDir(userData: string) {
  const folder = join(userData, "downloads");
  mkdirSync(folder, { recursive: true });
  return folder;
}

export const finalPath = (userData: string, slug: string) => join(downloadDir(userData), `${slug}.vazupkg`);
export const partPath = (userData: string, slug: string) => `${finalPath(userData, slug)}.part`;

/** The size of a partial download; 0 if there is none. */
export const resumeOffset = (userData: string, slug: string) => sizeOf(partPath(userData, slug));

export async function cleanupPackage(userData: string, slug: string) {
  await rm(partPath(userData, slug), { force: true });
  await rm(finalPath(userData, slug), { force: true });
}
