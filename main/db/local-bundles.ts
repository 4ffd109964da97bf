import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { SubjectBundle } from "../../common/records.ts";
import { isValidSlug } from "../../common/slugs.ts";

/** The copy of a subject that ships with the application, or null when there is none to be had. */
export function getLocalBundle(applicationFolder: string, slug: string): SubjectBundle | null {
  if (!isValidSlug(slug)) return null;
  try {
    return JSON.parse(readFileSync(join(applicationFolder, BUNDLE_DIR, `${slug}.json`), "utf8"));
  } catch {
    return null;
  }
}

export const BUNDLE_DIR = "src/core/data/bundles";
