import { mkdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { compareVersions } from "#common/compare-versions.ts";
import { readJsonFile } from "../../read-json-file.ts";

/*
 * An installer that fails leaves the old version to start again, and nobody would know. So who restarts to
 * install leaves a note, and the next launch sees by its own version what became of it.
 */

export const FILE = "update-attempt.json";
const MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;

interface UpdateAttemptMarker {
  from: string;
  to: string;
  at: number;
}

type Outcome = { state: "none" } | { state: "succeeded" | "failed"; from: string; to: string };

/** False when there is no place to leave it. */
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

/** What became of the last attempt; told once. */
export function resolveAttempt(folder: string, currentVersion: string, now = Date.now()): Outcome {
  const file = join(folder, FILE);
  const marker = readJsonFile<Partial<UpdateAttemptMarker>>(file);
  if (!marker) return { state: "none" };
  try {
    rmSync(file, { force: true });
  } catch {
    // It is told once more at the next launch.
  }
  const { from, to, at } = marker;
  const isOld = typeof at === "number" && now - at > MAX_AGE_MS;
  if (!from || !to || isOld) return { state: "none" };
  return { state: compareVersions(currentVersion, to) >= 0 ? "succeeded" : "failed", from, to };
}
