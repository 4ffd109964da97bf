import { getPlanSubjects, readUserStats } from "../account/user-stats.ts";
import { assertStored } from "../storage/storage.ts";
import { stored } from "../storage/stored.ts";

/*
 * Which subjects the student has on this computer, and in which version: their names in the student's own
 * record, the rest here by slug. Whoever installs or removes a subject writes both.
 */

export interface ContentVersionRecord {
  /** The server's version, or "bundled" for the copy that ships with the application. */
  version: string;
  source?: "server" | "bundle";
  questionCount: number;
  flashcardCount: number;
  syllabusCount?: number;
  libraryCount?: number;
  updatedAt: string;
}

export type ContentVersions = Record<string, Partial<ContentVersionRecord>>;

/** Answers the list as it is now, as the next operation does. */
export function addInstalledSubjectName(name: string) {
  // An older record holds them otherwise, and none of them may go when one comes.
  const names = getPlanSubjects();
  return writeNames(names.includes(name) ? names : [...names, name]);
}

export const removeInstalledSubjectName = (name: string) =>
  writeNames(getPlanSubjects().filter((installed) => installed !== name));

export const loadVersions = () => stored.contentVersions.read();

export const saveVersions = (versions: ContentVersions) =>
  assertStored(stored.contentVersions.write(versions), "The list of your subjects");

/** For a subject whose content is gone from this computer. */
export function forgetSubject(slug: string, name: string) {
  removeInstalledSubjectName(name);
  const { [slug]: _, ...others } = loadVersions();
  saveVersions(others);
  forgetUpdate(slug);
}

/** Changes what is given and keeps the rest of the subject's record. */
export function recordSubjectVersion(slug: string, patch: Partial<ContentVersionRecord>) {
  const versions = loadVersions();
  const record = { questionCount: 0, flashcardCount: 0, ...versions[slug], ...patch };
  const changed = { ...versions, [slug]: { ...record, updatedAt: new Date().toISOString() } };
  saveVersions(changed);
  forgetUpdate(slug);
  return changed;
}

/** Home would offer it until the next check has its answer. */
const forgetUpdate = (slug: string) =>
  stored.contentUpdatesPending.keep(stored.contentUpdatesPending.read().filter((other) => other !== slug));

function writeNames(subjects: string[]) {
  assertStored(stored.userStats.write({ ...readUserStats(), subjects }), "The list of your subjects");
  return subjects;
}
