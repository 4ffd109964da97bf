import { mkdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { compareVersions } from "#common/compare-versions.ts";
import { readJsonFile } from "../../read-json-file.ts";

/*
 * If an installer fails, the old version starts again without a word. So a restart for an update writes the expected
 * version to a file, and the next start compares it with its own.
 */

export const FILE = "update-attempt.json";
const MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;

interface UpdateAttemptMarker {
  from: string;
  to: string;
  at: number;
}

type Outcome = { state: "none" } | { state: "succeeded" | "failed"; from: string; to: string };

/** Returns false if the file can't be written. */
export function recordAttempt(
  folder: string,
  { from, to, now = Date.now() }: { from: string; to: string; now?: number },
) {
  try {
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, FILE), JSON.stringify({ from, to, at: now } satisfies UpdateAttemptMarker));
    return true;
  } catch {
    return false;
  }
}

/** Returns the outcome of the last attempt and deletes its file. */
export function resolveAttempt(folder: string, currentVersion: string, now = Date.now()): Outcome {
  const file = join(folder, FILE);
  const marker = readJsonFile<Partial<UpdateAttemptMarker>>(file);
  if (!marker) return { state: "none" };
  try {
    rmSync(file, { force: true });
  } catch {
    // The outcome is then reported again at the next start.
  }
  const { from, to, at } = marker;
  const isOld = typeof at === "number" && now - at > MAX_AGE_MS;
  if (!from || !to || isOld) return { state: "none" };
  return { state: compareVersions(currentVersion, to) >= 0 ? "succeeded" : "failed", from, to };
}
