import { events } from "~/lib/events.ts";
import { adoptLegacyOutbox, flushAttempts } from "./attempt-upload.ts";
import { pullHistory } from "./history-pull.ts";

let isStarted = false;

/** Syncs the history with the account: now, after each sign-in, and whenever the connection returns. */
export function startHistorySync() {
  if (!isStarted) {
    isStarted = true;
    adoptLegacyOutbox();
    window.addEventListener("online", syncHistory);
    events.signedIn.on(syncHistory);
  }
  void syncHistory();
}

/** Sends waiting results, then fetches those from other computers. */
export const syncHistory = () => flushAttempts().then(pullHistory);
