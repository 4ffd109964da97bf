import { join } from "node:path";
import type { PackagePayload } from "../../common/records.ts";
import { openQuestionBank } from "./connection.ts";
import { readMeta, writeMeta } from "./db-meta.ts";
import { patchExplanationsFromBundles } from "./fill-explanations.ts";
import { listInstalledSubjects } from "./installed-subjects.ts";
import { shippedVersion } from "./local-bundles.ts";
import { autoInstallBundles, healMissingSubjects, reseedBundleSourcedSubjects } from "./shipped-content.ts";
import { backfillTheoryTypes } from "./theory-types.ts";

export interface Folders {
  userData: string;
  /** Where the application and its shipped bundles are. */
  folder: string;
}

export interface Wanted {
  /** The names or slugs of the subjects that must not be empty. */
  subjects?: string[];
  /** By slug: packages that once arrived and could not be installed. */
  pendingBundles?: Record<string, PackagePayload>;
}

/** Opens a student's question bank, and does to it what has to be done once. */
export async function openStudentBank({ userData, folder }: Folders, wanted: Wanted = {}) {
  const { subjects = [], pendingBundles = {} } = wanted;
  const bank = openQuestionBank(join(userData, "vazuzevu.db"));
  const done = readMeta(userData);
  const isEmpty = listInstalledSubjects(bank).length === 0;

  if (!done.theoryBackfill) {
    backfillTheoryTypes(bank);
    writeMeta(userData, { theoryBackfill: 1 });
  }
  if (!done.migrationExplanationsV5) {
    if (!isEmpty) await patchExplanationsFromBundles(bank, folder);
    writeMeta(userData, { migrationExplanationsV5: true });
  }
  const bundleVersion = shippedVersion(folder);
  const isCurrent = done.bundleVersion === bundleVersion;
  if (isEmpty || !isCurrent) {
    const isRenewed = isCurrent || (await reseedBundleSourcedSubjects(bank, folder));
    await autoInstallBundles(bank, folder, subjects);
    if (isRenewed) writeMeta(userData, { bundleVersion });
  }
  await healMissingSubjects(bank, folder, subjects, pendingBundles);
  return bank;
}
