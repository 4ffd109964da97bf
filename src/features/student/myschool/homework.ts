import type { SchoolAssignment } from "#common/api/school-life.ts";
import { DAY_MS } from "#common/calendar-days.ts";

export const isHandedIn = ({ submission }: Pick<SchoolAssignment, "submission">) =>
  submission?.status === "submitted" || submission?.status === "graded";

/** Returns the deadline in words, rounded to days. */
export function dueLabel(due_at: string | undefined, now: number) {
  const days = due_at ? Math.round((Date.parse(due_at) - now) / DAY_MS) : Number.NaN;
  if (Number.isNaN(days)) return { text: "No deadline", isLate: false };
  if (days < -1) return { text: `${-days} days late`, isLate: true };
  if (days === -1) return { text: "Due yesterday", isLate: true };
  const text = days === 0 ? "Due today" : days === 1 ? "Due tomorrow" : `Due in ${days} days`;
  return { text, isLate: false };
}

/** Returns the mark, or "Handed in" if there is none yet. */
export function markLabel({ submission, points }: SchoolAssignment) {
  const { status, score } = submission ?? {};
  if (status !== "graded" || score === undefined) return "Handed in";
  return `Marked: ${score}${points ? ` / ${points}` : ""}`;
}
