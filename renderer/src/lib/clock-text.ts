/** 59 seconds read "00:59"; a long time keeps counting in minutes, "180:00". */
export const clockFace = (seconds: number) =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, "0")).join(":");

/** The same with hours: 3725 seconds read "1:02:05". */
export function formatClock(seconds: number) {
  const left = Math.max(0, seconds);
  const hours = Math.floor(left / 3600);
  return hours > 0 ? `${hours}:${clockFace(left % 3600)}` : clockFace(left);
}
