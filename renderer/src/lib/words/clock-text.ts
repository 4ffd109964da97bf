/** 59 seconds read "00:59"; a long time keeps counting in minutes, "180:00". */
export const clockFace = (seconds: number) =>
  [Math.floor(seconds / 60), seconds % 60].map(twoDigits).join(":");

/** Always with hours, "00:05:00", so that nothing moves in a clock that is looked at for long. */
export const steadyClock = (seconds: number) =>
  [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60].map(twoDigits).join(":");

/** Hours only where there are some: 3725 seconds read "1:02:05". */
export function formatClock(seconds: number) {
  const left = Math.max(0, seconds);
  const hours = Math.floor(left / 3600);
  return hours > 0 ? `${hours}:${clockFace(left % 3600)}` : clockFace(left);
}

const twoDigits = (part: number) => String(part).padStart(2, "0");
