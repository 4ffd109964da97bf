/** 3725 seconds read "1:02:05", 59 read "00:59". */
export function formatClock(seconds: number) {
  const left = Math.max(0, seconds);
  const hours = Math.floor(left / 3600);
  const rest = [Math.floor(left / 60) % 60, left % 60].map((part) => String(part).padStart(2, "0")).join(":");
  return hours > 0 ? `${hours}:${rest}` : rest;
}
