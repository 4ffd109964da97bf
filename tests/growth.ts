const LONGER = 8;
const SHORTEST_US = 5000;

/**
 * For tests: how much more a character costs `read` in a text eight times as long. About 1 where the text is read once,
 * 8 where all of it is read again for each character. Unlike a time, it is the same on a busy computer.
 */
export function growthOf(read: (text: string) => unknown, text: string) {
  const shortTimes: number[] = [];
  const longTimes: number[] = [];
  for (let round = 0; round < 4; round++) {
    shortTimes.push(cpuTime(() => read(text)));
    longTimes.push(cpuTime(() => read(text.repeat(LONGER))));
  }
  // Below a few milliseconds the clock says more of the computer than of the text.
  return Math.min(...longTimes) / Math.max(SHORTEST_US, Math.min(...shortTimes)) / LONGER;
}

function cpuTime(work: () => void) {
  const before = process.threadCpuUsage();
  work();
  return process.threadCpuUsage(before).user;
}
