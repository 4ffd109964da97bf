import { stored } from "~/lib/storage/stored.ts";
import { events } from "../../events.ts";
import { syncStore } from "../../sync-store.ts";
import { flushAttempts } from "./attempt-upload.ts";
import { flushResults, pendingResultCount } from "./results-outbox.ts";
import { waitingTestCount } from "./sync-status.ts";

/*
 * The student's test results that have not reached their account. This version keeps them in one outbox, the
 * earlier ones in another; whoever tells the student a number takes `pendingResults` of the sync store.
 */

export const sendWaitingResults = () => Promise.allSettled([flushAttempts(), flushResults()]);

/** Keeps the number right for as long as the page is open. Answers a function that ends it. */
export function followWaitingResults() {
  const count = () => syncStore.getState().setPendingResults(waitingTestCount() + pendingResultCount());
  count();
  const ends = [
    stored.attemptOutbox.onChange(count),
    stored.resultsOutbox.onChange(count),
    // Whose results count changes with who is signed in.
    stored.user.onChange(count),
    events.signedIn.on(count),
  ];
  return () => {
    for (const end of ends) end();
  };
}
