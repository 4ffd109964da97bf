import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { subjectSlugOf } from "../subjects/subject-names.ts";

/** The slugs of the student's subjects, in the student's order. */
export const ownSubjects = () => getInstalledSubjectNames().map((name) => subjectSlugOf(name));

/** Returns the entries of the student's subjects. */
export function ofOwnSubjects<Entry extends { subject: string }>(entries: Entry[]) {
  const own = ownSubjects();
  return entries.filter(({ subject }) => own.includes(subject));
}

/** Puts the entries of the student's subjects first. */
export function ownFirst<Entry extends { subject: string }>(entries: Entry[], own = ownSubjects()) {
  const placeOf = ({ subject }: Entry) => (own.includes(subject) ? own.indexOf(subject) : own.length);
  return entries.toSorted((one, other) => placeOf(one) - placeOf(other));
}
