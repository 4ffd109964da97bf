import { readFileSync } from "node:fs";

/** Returns the content of one of the application's own JSON files; null if it is missing or damaged. */
export function readJsonFile<Content>(path: string): Content | null {
  try {
    return JSON.parse(readFileSync(path, "utf8"));
  } catch {
    return null;
  }
}
