import { readFileSync } from "node:fs";

/** What a file of the application's own holds; null when it is missing or damaged. */
export function readJsonFile<Content>(path: string): Content | null {
  try {
    return JSON.parse(readFileSync(path, "utf8"));
  } catch {
    return null;
  }
}
