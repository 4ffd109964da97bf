import { stored } from "../stored.ts";
import type { TestResult } from "./results.ts";
import { withRoom } from "./storage-room.ts";

export const HISTORY_LIMIT = 50;

/** Newest first. */
export const getTestHistory = () => stored.testHistory.read();

export const getLastTestResult = () => stored.lastTestResult.read() ?? getTestHistory()[0] ?? null;

/**
 * Puts a result at the head of the history. When the storage is full the oldest results make way for it.
 * False when it could not be kept anywhere.
 */
export function appendTestHistory(result: TestResult) {
  const isKeptAsLast = keepAsLast(result);
  const history = [result, ...getTestHistory()].slice(0, HISTORY_LIMIT);
  while (!stored.testHistory.write(history)) {
    if (history.length === 1) return isKeptAsLast;
    history.pop();
  }
  return true;
}

function keepAsLast(result: TestResult) {
  const write = () => stored.lastTestResult.write(result);
  if (withRoom(write)) return true;
  // The result before must not pass for the latest one, and its room may be enough.
  stored.lastTestResult.remove();
  return write();
}
