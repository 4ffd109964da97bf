/*
 * Of two versions of a student's work, the one that was changed last holds. The clocks of old laptops begin each
 * day years behind, and nobody's work may count as older than what it changes.
 */

/** When a change was made to what was last changed `before`, both in epoch milliseconds. */
export const changedAt = (before: number | undefined, now: number) => Math.max(now, (before || 0) + 1);

/** The same for times that are kept as ISO text. */
export const changedAtIso = (before: string | null | undefined, now: Date) =>
  new Date(changedAt(Date.parse(before ?? ""), now.getTime())).toISOString();
