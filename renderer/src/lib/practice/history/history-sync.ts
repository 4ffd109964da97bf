import { events } from "~/lib/events.ts";
import { adoptLegacyOutbox, flushAttempts } from "./attempt-upload.ts";
import { pullHistory } from "./history-pull.ts";

let isStarted = false;

/** Syncs the history with the account: now, after each sign-in, and whenever the connection returns. */
export function startHistorySync() {
  if (!isStarted) {
    isStarted = true;
    adoptLegacyOutbox();
    window.addEventListener("online", sync);
    events.signedIn.on(sync);
  }
  sync();
}

const sync = () => void flushAttempts().then(pullHistory);
