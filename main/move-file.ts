import { renameSync } from "node:fs";
import { rename } from "node:fs/promises";
import { setTimeout as pause } from "node:timers/promises";

/* Renames files with retries: on Windows, virus scanners lock every new file for a moment. */

const PAUSES_MS = [10, 40, 150, 300, 500, 1000];

export async function moveFile(from: string, to: string) {
  for (const pauseMs of PAUSES_MS) {
    try {
      return await rename(from, to);
    } catch (failure) {
      if (!isHeld(failure)) throw failure;
    }
    await pause(pauseMs);
  }
  return rename(from, to);
}

/** For callers that can't be async. */
export function moveFileSync(from: string, to: string) {
  for (const pauseMs of PAUSES_MS) {
    try {
      return renameSync(from, to);
    } catch (failure) {
      if (!isHeld(failure)) throw failure;
    }
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pauseMs);
  }
  return renameSync(from, to);
}

const isHeld = (failure: unknown) =>
  /^(EPERM|EACCES|EBUSY)$/.test(String((failure as NodeJS.ErrnoException).code));
