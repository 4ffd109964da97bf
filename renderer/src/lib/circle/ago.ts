import { britishDate } from "#common/dates-and-numbers.ts";

/** Returns a short age such as "now", "5m", "3h" or "6d"; the date after a week. */
export function ago(time: string, now = Date.now()) {
  const written = new Date(time);
  const minutes = Math.floor((now - written.getTime()) / 60_000);
  // The server's clock may be ahead of this computer's.
  if (minutes < 1) return "now";
  if (minutes < 60) return `${minutes}m`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours}h`;
  const days = Math.floor(hours / 24);
  return days < 7 ? `${days}d` : britishDate(written, { day: "numeric", month: "short" });
}
