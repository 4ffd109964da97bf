import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { SubjectBundle } from "../../common/records.ts";
import { isValidSlug } from "../../common/slugs.ts";

/** The copy of a subject that ships with the application, or null when there is none to be had. */
export function getLocalBundle(applicationFolder: string, slug: string): SubjectBundle | null {
  return isValidSlug(slug) ? readShipped(applicationFolder, slug) : null;
}

/** Changes with every new set of shipped bundles, so a question written today is dealt after the next start. */
export const shippedNow = (applicationFolder: string) => ({
  bundleVersion: BUNDLE_VERSION,
  bundlesMadeFrom: readShipped(applicationFolder, "_manifest")?.madeFrom as string | undefined,
});

function readShipped(applicationFolder: string, name: string) {
  try {
    return JSON.parse(readFileSync(join(applicationFolder, BUNDLE_DIR, `${name}.json`), "utf8"));
  } catch {
    return null;
  }
}

export const BUNDLE_DIR = "src/core/data/bundles";
export const BUNDLE_VERSION = "6.1";
