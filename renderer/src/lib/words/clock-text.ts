/** 59 seconds are "00:59"; long times stay in minutes, as in "180:00". */
export const clockFace = (seconds: number) =>
  [Math.floor(seconds / 60), seconds % 60].map(twoDigits).join(":");

/** Always includes hours, as in "00:05:00", so that the width of a running clock doesn't change. */
export const steadyClock = (seconds: number) =>
  [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60].map(twoDigits).join(":");

/** Includes hours only if there are any: 3725 seconds are "1:02:05". */
export function formatClock(seconds: number) {
  const left = Math.max(0, seconds);
  const hours = Math.floor(left / 3600);
  return hours > 0 ? `${hours}:${clockFace(left % 3600)}` : clockFace(left);
}

const twoDigits = (part: number) => String(part).padStart(2, "0");
