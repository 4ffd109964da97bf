import { fmtRelativeDate } from "~/lib/practice/result/result-labels.ts";
import type { TestResult } from "~/lib/practice/results.ts";

export const dayOf = ({ timestamp }: TestResult) => fmtRelativeDate(timestamp, Date.now(), 7, "numeric");

/** Returns the colour class for a percentage. On this page green and red rate scores. */
export function bandOf(pct: number, good = 70) {
  if (pct >= good) return "right";
  return pct >= 50 ? "warm" : "wrong";
}
