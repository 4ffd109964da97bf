import type { SchoolAssignment } from "#common/api/school-life.ts";
import { DAY_MS } from "#common/calendar-days.ts";
import { dayAndMonth } from "#common/dates-and-numbers.ts";
import { counted } from "../words/counted.ts";

type AssignmentState = "done" | "overdue" | "due-soon" | "upcoming";

const SOON_MS = 2 * DAY_MS;

export function assignmentState(
  { submission, due_at }: Pick<SchoolAssignment, "submission" | "due_at">,
  now = Date.now(),
): AssignmentState {
  if (submission?.submitted_at) return "done";
  // Without a valid date, the work is never late.
  const left = due_at ? Date.parse(due_at) - now : Number.NaN;
  if (left < 0) return "overdue";
  return left < SOON_MS ? "due-soon" : "upcoming";
}

/** Counts periods of 24 hours, not calendar days: work that is due in an hour is due "tomorrow". */
export function formatDue(due_at?: string | null, now = Date.now()) {
  const due = due_at ? Date.parse(due_at) : Number.NaN;
  if (Number.isNaN(due)) return "No due date";
  const days = Math.ceil((due - now) / DAY_MS);
  if (days < 0) return `${counted(-days, "day")} overdue`;
  if (days === 0) return "Due today";
  if (days === 1) return "Due tomorrow";
  return days <= 7 ? `Due in ${days} days` : `Due ${dayAndMonth(new Date(due))}`;
}
