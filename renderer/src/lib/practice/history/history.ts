import { writeNewest } from "#common/newest-results.ts";
import { stored } from "~/lib/storage/stored.ts";
import { likeOurs, type TestResult } from "../results.ts";
import { withRoom } from "./storage-room.ts";

export const HISTORY_LIMIT = 50;

/** Newest first. */
export const getTestHistory = () => stored.testHistory.read();

export function getLastTestResult() {
  const last = stored.lastTestResult.read();
  return (last ? likeOurs([last]) : getTestHistory())[0] ?? null;
}

/**
 * Puts a result at the head of the history. When the storage is full the oldest results make way for it.
 * False when there is no room even for it alone.
 */
export function appendTestHistory(result: TestResult) {
  // The result before must not pass for the latest one.
  stored.lastTestResult.remove();
  if (!keepNewest([result, ...getTestHistory()])) return false;
  // The copy also holds the room that the next test will need, which is worth more than the oldest result.
  inPlaceOfOldest(() => stored.lastTestResult.write(result));
  return true;
}

/** Makes the newest of these results the history, as many as find room. False when not even one does. */
export const keepNewest = (results: TestResult[]) =>
  writeNewest(results.slice(0, HISTORY_LIMIT), (newest) => withRoom(() => stored.testHistory.write(newest)));

/** Tries a write until it fits, each time without the oldest result. The latest one always stays. */
export function inPlaceOfOldest(write: () => boolean) {
  while (!withRoom(write)) {
    const history = getTestHistory();
    if (history.length < 2) return false;
    stored.testHistory.write(history.slice(0, -1));
  }
  return true;
}
