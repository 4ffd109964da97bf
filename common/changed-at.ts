/*
 * If two computers have different versions of a student's work, the last change wins. Clocks of old laptops can be years
 * behind, so a change always gets a later time than the version it replaces.
 */

/** Returns the time for a change, given the time of the previous one. Both are epoch milliseconds. */
export const changedAt = (before: number | undefined, now: number) => Math.max(now, (before || 0) + 1);

/** The same for ISO timestamps. */
export const changedAtIso = (before: string | null | undefined, now: Date) =>
  new Date(changedAt(Date.parse(before ?? ""), now.getTime())).toISOString();
