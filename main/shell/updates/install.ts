import { spawn } from "node:child_process";
import { once } from "node:events";
import { chmod, copyFile, link, open, rename, rm, stat } from "node:fs/promises";
import { basename, dirname, join, resolve } from "node:path";
import { requireRoom } from "../../disk-space.ts";
import { hashFile } from "../../download-file.ts";
import { moveFile } from "../../move-file.ts";
import type { Offer } from "./feed.ts";

/** Throws if the file isn't the feed's. Called again right before it runs, as it may have changed on the disk. */
export async function verify(file: string, { size, sha512 }: Offer) {
  const isWhole = (await stat(file)).size === size && (await hashFile(file, "sha512")) === sha512;
  if (!isWhole) throw new Error("The downloaded update is damaged.");
}

/** Replaces the AppImage. The running version continues from its mounted image; the next start uses the new one. */
export async function replaceAppImage(appImage: string, update: string, offer: Offer) {
  const unfinished = join(dirname(appImage), `.${basename(appImage)}.new`);
  try {
    await rm(unfinished, { force: true });
    // A link takes no room, but can't lead to another disk.
    await link(update, unfinished).catch(() => {
      requireRoom(dirname(appImage), offer.size);
      return copyFile(update, unfinished);
    });
    await chmod(unfinished, 0o755);
    const file = await open(unfinished, "r+");
    await file.sync().finally(() => file.close());
    await verify(unfinished, offer);
    await moveFile(unfinished, appImage);
    // The new version needs the room to unpack itself.
    await rm(update, { force: true });
  } finally {
    // Also after a success: two links to the same file stay both when one is moved to the other.
    await rm(unfinished, { force: true });
  }
}

/** Removes what an interrupted installer has left beside the application. `trash` is a path on the same disk. */
export async function removeLeftovers(installFolder: string, trash: string) {
  for (const ending of [".new", ".old"]) {
    try {
      // Moved first, because Windows refuses that while an installer is at work in the folder.
      await rename(resolve(installFolder) + ending, trash);
      await rm(trash, { recursive: true, force: true, maxRetries: 3 });
    } catch {
      // There is none, or it is in use. If its room is needed, the student is told how much is missing.
    }
  }
}

/** Starts the silent installer, which waits until the running version has quit. */
export async function runInstaller(installer: string, offer: Offer, restarts: boolean) {
  await verify(installer, offer);
  await startAlone(installer, ["/S", ...(restarts ? ["/RESTART"] : [])]);
}

/** Starts a program that outlives this process. */
export async function startAlone(program: string, args: string[] = []) {
  const started = spawn(program, args, { detached: true, stdio: "ignore" });
  await once(started, "spawn");
  started.unref();
}
