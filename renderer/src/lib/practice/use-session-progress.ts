import { useSyncExternalStore } from "react";
import { stored } from "../storage/stored.ts";
import { useClock } from "../use-clock.ts";
import { activeSessionProgress, getActiveTestSession, isOverdue } from "./test-session.ts";

/** Returns the progress of the test in progress. Updates when an exam's time runs out. */
export function useSessionProgress() {
  // Don't read the storage directly: if it is full, the test is kept in memory.
  const session = useSyncExternalStore(stored.activeTest.onChange, getActiveTestSession);
  const isOver = useClock(() => isOverdue(session));
  return activeSessionProgress(session, isOver);
}
