import { daysSince } from "#common/calendar-days.ts";
import { dateText } from "#common/dates-and-numbers.ts";
import type { PaperSource } from "../test-session.ts";

const MODE_LABELS: Record<string, string> = {
  exam: "Exam",
  practice: "Practice",
  study: "Practice",
  paper: "Past paper",
};

export const modeLabel = (mode: string) => MODE_LABELS[mode] ?? "Test";

/** "JAMB 2019 · Objective paper" */
export const paperLabel = ({ examBody, year, title }: PaperSource) =>
  `${examBody.toUpperCase()} ${year} · ${title}`;

/** 125 seconds read "2m 5s". */
export const fmtDuration = (seconds?: number | null) =>
  seconds ? `${Math.floor(seconds / 60)}m ${seconds % 60}s` : "—";

/** How long ago something was, in periods of 24 hours; from so many on it is a date. */
export function fmtRelativeDate(
  iso?: string | null,
  now = Date.now(),
  mostDays = 7,
  /** For lists that reach back into another one. */
  year?: "numeric",
) {
  if (!iso) return "";
  const days = daysSince(iso, now);
  if (days === 0) return "Today";
  if (days === 1) return "Yesterday";
  if (days < mostDays) return `${days}d ago`;
  return dateText(new Date(iso), { day: "numeric", month: "short", year });
}
