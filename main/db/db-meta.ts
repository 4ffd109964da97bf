import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { readJsonFile } from "../read-json-file.ts";

/** The one-time steps that this question bank has completed. */
export interface DbMeta {
  theoryBackfill?: 1;
  migrationExplanationsV5?: true;
  bundleVersion?: string;
  bundlesMadeFrom?: string;
  /** When a damaged bank was last replaced by a new one; what pages cached before that is outdated. */
  renewedAt?: string;
}

export const readMeta = (userData: string) => readJsonFile<DbMeta>(pathIn(userData)) ?? {};

export function writeMeta(userData: string, done: DbMeta) {
  try {
    writeFileSync(pathIn(userData), JSON.stringify({ ...readMeta(userData), ...done }));
  } catch {
    // Every step is harmless to repeat, and will be at the next start.
  }
}

const pathIn = (userData: string) => join(userData, "db-meta.json");
