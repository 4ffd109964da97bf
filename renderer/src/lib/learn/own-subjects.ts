import { getPlanSubjects } from "../account/user-stats.ts";
import { subjectSlugOf } from "../subjects/subject-names.ts";

/** The slugs of the student's subjects, in the student's order. */
export const ownSubjects = () => getPlanSubjects().map((name) => subjectSlugOf(name));

/** Returns the entries of the student's subjects, or all if none was ever chosen. */
export function ofOwnSubjects<Entry extends { subject: string }>(entries: Entry[]) {
  const own = ownSubjects();
  return own.length > 0 ? entries.filter(({ subject }) => own.includes(subject)) : entries;
}

/** Puts the entries of the student's subjects first. */
export function ownFirst<Entry extends { subject: string }>(entries: Entry[], own = ownSubjects()) {
  const placeOf = ({ subject }: Entry) => (own.includes(subject) ? own.indexOf(subject) : own.length);
  return entries.toSorted((one, other) => placeOf(one) - placeOf(other));
}
