const LONGER = 8;
const SHORTEST_US = 5000;

/**
 * Measures how the time per character grows in a text that is eight times as long: about 1 for linear algorithms, 8 for
 * quadratic ones. Unlike a time limit, this doesn't fail on a busy computer.
 */
export function growthOf(read: (text: string) => unknown, text: string) {
  const shortTimes: number[] = [];
  const longTimes: number[] = [];
  for (let round = 0; round < 4; round++) {
    shortTimes.push(cpuTime(() => read(text)));
    longTimes.push(cpuTime(() => read(text.repeat(LONGER))));
  }
  // Shorter times are mostly noise.
  return Math.min(...longTimes) / Math.max(SHORTEST_US, Math.min(...shortTimes)) / LONGER;
}

function cpuTime(work: () => void) {
  const before = process.threadCpuUsage();
  work();
  return process.threadCpuUsage(before).user;
}
