import { useSyncExternalStore } from "react";
import { stored } from "../storage/stored.ts";
import { useClock } from "../use-clock.ts";
import { activeSessionProgress, getActiveTestSession, isOverdue } from "./test-session.ts";

/** How far the test in progress is; an exam's time may also run out while the page is open. */
export function useSessionProgress() {
  // Not the stored one alone: in a full storage the running test is kept in memory.
  const session = useSyncExternalStore(stored.activeTest.onChange, getActiveTestSession);
  const isOver = useClock(() => isOverdue(session, new Date()));
  return activeSessionProgress(session, isOver);
}
