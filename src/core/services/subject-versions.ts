import { subjects } from "#common/api/subjects.ts";
import { DAY_MS } from "#common/calendar-days.ts";
import { toSlug } from "#common/slugs.ts";
import { getInstalledSubjectNames } from "~/lib/account/user-stats.ts";
import { call } from "~/lib/api/call.ts";
import { stored } from "~/lib/storage/stored.ts";
import {
  addInstalledSubjectName,
  recordSubjectVersion,
  removeInstalledSubjectName,
} from "~/lib/subjects/versions.ts";

/** The version of the copy that ships with the application. */
export const LOCAL = "local";

interface Counts {
  questions: number;
  flashcards: number;
}

/** Notes that a subject is one of the student's now, and what is here of it. */
export function rememberSubject(slug: string, name: string, version: string, counts: Counts) {
  addInstalledSubjectName(name);
  recordSubjectVersion(slug, {
    version,
    questionCount: counts.questions,
    flashcardCount: counts.flashcards,
  });
  stored.installedVersions.keep({ ...stored.installedVersions.read(), [slug]: version });
}

/** Questions and version record stay for the other students who have the subject on this computer. */
export function leaveSubject(slug: string, name: string) {
  removeInstalledSubjectName(name);
  stored.pendingPackage(slug).remove();
}

/** How many of these subjects have a newer package. Fails when the server doesn't say. */
export async function countUpdates(versions: Record<string, string>) {
  const query = { subjects: Object.keys(versions), versions: Object.values(versions) };
  const { updates } = await call(subjects.updates, { query, isAnonymous: true });
  return updates.filter(({ hasUpdate }) => hasUpdate).length;
}

/** The same for all that the student has here, asked at most once a day; 0 in between and without an answer. */
export async function dailyUpdateCount(now = Date.now()) {
  const mine = getInstalledSubjectNames().map(toSlug);
  const here = Object.entries(stored.installedVersions.read());
  const versions = Object.fromEntries(here.filter(([slug]) => mine.includes(slug)));
  const isAskedToday = now - Number(stored.updateCheckTime.read()) < DAY_MS;
  if (isAskedToday || Object.keys(versions).length === 0) return 0;
  stored.updateCheckTime.keep(String(now));
  return countUpdates(versions).catch(() => 0);
}
