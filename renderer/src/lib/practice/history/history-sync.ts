import { events } from "~/lib/events.ts";
import { adoptOlderOutbox, flushAttempts } from "./attempt-upload.ts";
import { pullHistory } from "./history-pull.ts";

let isStarted = false;

/** Keeps the history and the student's account alike for as long as the page is open. */
export function startHistorySync() {
  if (!isStarted) {
    isStarted = true;
    adoptOlderOutbox();
    window.addEventListener("online", sync);
    events.signedIn.on(sync);
  }
  sync();
}

const sync = () => void flushAttempts().then(pullHistory);
