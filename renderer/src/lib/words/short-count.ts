/** A count that fits into a small space: 1,299 is "1.2k". Cut, not rounded, so it never promises more. */
export function shortCount(count: number) {
  if (count < 1000) return String(count);
  const [unit, suffix] = count < 1_000_000 ? [1000, "k"] : [1_000_000, "m"];
  const tenths = Math.floor((count * 10) / unit);
  return `${tenths < 100 ? tenths / 10 : Math.floor(tenths / 10)}${suffix}`;
}
