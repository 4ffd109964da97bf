import { toSlug } from "#common/slugs.ts";
import { installPackageToDb, isInstalled, shippedBundle } from "./subject-package.ts";

/**
 * Runs a query on the question bank. If it finds nothing and the subject isn't installed, installs the shipped bundle
 * and runs the query again. This happens after a student has signed in on a new computer.
 */
export async function withShippedQuestions<Row>(subject: string, ask: () => Row[] | Promise<Row[]>) {
  const rows = await ask();
  return rows.length === 0 && (await installShipped(toSlug(subject))) ? ask() : rows;
}

async function installShipped(slug: string) {
  if (await isInstalled(slug)) return false;
  const shipped = await shippedBundle(slug).catch(() => null);
  if (!shipped?.bundle.questions?.length) return false;
  await installPackageToDb(slug, shipped.bundle);
  return true;
}
