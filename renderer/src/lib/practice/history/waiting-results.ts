import { stored } from "~/lib/storage/stored.ts";
import { events } from "../../events.ts";
import { syncStore } from "../../sync-store.ts";
import { flushAttempts, forgetRefusals } from "./attempt-upload.ts";
import { flushOlderResults, olderResultCount } from "./older-results-outbox.ts";
import { refusedTestCount, waitingTestCount } from "./sync-status.ts";

/*
 * Results that haven't reached the account: this version keeps them in one outbox, earlier versions used another.
 * To show their number, read `pendingResults` of the sync store.
 */

/** Sends all of them, also those that the server has refused before. */
export function sendWaitingResults() {
  forgetRefusals();
  return Promise.allSettled([flushAttempts(), flushOlderResults()]);
}

/** Keeps their numbers in the sync store up to date. Returns a function that stops it. */
export function followWaitingResults() {
  const count = () =>
    syncStore.setState({
      pendingResults: waitingTestCount() + olderResultCount(),
      refusedResults: refusedTestCount(),
    });
  count();
  const ends = [
    stored.attemptOutbox.onChange(count),
    stored.olderResultsOutbox.onChange(count),
    // The number depends on who is signed in.
    stored.user.onChange(count),
    events.signedIn.on(count),
  ];
  return () => {
    for (const end of ends) end();
  };
}
