import { toSlug } from "#common/slugs.ts";
import { installPackageToDb, isInstalled, shippedBundle } from "./subject-package.ts";

/**
 * What `ask` finds in the question bank. Pages offer a subject by what ships with the application, also to students
 * who have just signed in on a new computer, so the bank gets that when it has nothing of the subject yet.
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
