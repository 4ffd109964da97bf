import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { readJsonFile } from "../read-json-file.ts";

/** Which once-only steps a student's question bank has behind it. */
export interface DbMeta {
  theoryBackfill?: 1;
  migrationExplanationsV5?: true;
  bundleVersion?: string;
  bundlesMadeFrom?: string;
  /** When a new bank took the place of a damaged one: what pages know of its content is older. */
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
