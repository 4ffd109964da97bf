/** Returns -1 if version `a` is older than `b`, 1 if newer, 0 if equal. Compares numbers: 1.10 is newer than 1.9. */
export function compareVersions(a: string | undefined, b: string | undefined): -1 | 0 | 1 {
  const [left, right] = [numbersOf(a), numbersOf(b)];
  for (let at = 0; at < Math.max(left.length, right.length); at++) {
    const difference = (left[at] ?? 0) - (right[at] ?? 0);
    if (difference !== 0) return difference > 0 ? 1 : -1;
  }
  return 0;
}

const numbersOf = (version = "") =>
  version.split(/[.-]/).map((piece) => Number(/^\d+/.exec(piece)?.[0] ?? 0));
