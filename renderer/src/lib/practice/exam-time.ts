import { bridge } from "../bridge.ts";

/** Much less than any correction that matters, and more than timers differ. */
const LEAP_MS = 1000;

let corrections = 0;
let ahead: number | undefined;

/**
 * Returns the time that deadlines of exams are compared with. It also passes while the computer sleeps or is off, but
 * doesn't leap when the computer's clock is corrected.
 */
export function examTime() {
  const aheadNow = Date.now() - performance.now();
  // Both sleep and corrections change the difference. Only the main process can tell them apart.
  if (ahead === undefined || Math.abs(aheadNow - ahead) > LEAP_MS) {
    corrections = bridge()?.clock?.corrections() ?? 0;
    // Last, so that a failed call is repeated: until it succeeds, no exam may end.
    ahead = aheadNow;
  }
  return new Date(Date.now() - corrections);
}
