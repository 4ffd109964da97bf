/** Shortens a number: 1,299 becomes "1.2k". Rounded down, so that it never promises too much. */
export function shortCount(count: number) {
  if (count < 1000) return String(count);
  const [unit, suffix] = count < 1_000_000 ? [1000, "k"] : [1_000_000, "m"];
  const tenths = Math.floor((count * 10) / unit);
  return `${tenths < 100 ? tenths / 10 : Math.floor(tenths / 10)}${suffix}`;
}
