import { writeNewest } from "#common/newest-results.ts";
import { stored } from "~/lib/storage/stored.ts";
import { normaliseResults, type TestResult } from "../results.ts";
import { writeOrEvict } from "./write-or-evict.ts";

export const HISTORY_LIMIT = 50;

/** Returns the results, newest first. */
export const getTestHistory = () => stored.testHistory.read();

export function getLastTestResult() {
  const last = stored.lastTestResult.read();
  return (last ? normaliseResults([last]) : getTestHistory())[0] ?? null;
}

/**
 * Adds a result to the history. If the storage is full, it removes the oldest results first. Returns false if even
 * the new one doesn't fit.
 */
export function appendTestHistory(result: TestResult) {
  // Remove the old copy first: if the new one doesn't fit, the old one must not pass for it.
  stored.lastTestResult.remove();
  if (!keepNewest([result, ...getTestHistory()])) return false;
  // The copy also reserves space for the next test, which matters more than the oldest result.
  writeOrEvictResults(() => stored.lastTestResult.write(result));
  return true;
}

/** Replaces the history by the newest results that fit. Returns false if not even one does. */
export const keepNewest = (results: TestResult[]) =>
  writeNewest(results.slice(0, HISTORY_LIMIT), (newest) =>
    writeOrEvict(() => stored.testHistory.write(newest)),
  );

/** Retries a write, removing the oldest result each time, until it fits. The latest result always stays. */
export function writeOrEvictResults(write: () => boolean) {
  while (!writeOrEvict(write)) {
    const history = getTestHistory();
    if (history.length < 2) return false;
    stored.testHistory.write(history.slice(0, -1));
  }
  return true;
}
