import { events } from "~/lib/events.ts";
import { adoptOlderOutbox, flushAttempts } from "./attempt-upload.ts";
import { pullHistory } from "./history-pull.ts";

let isStarted = false;

/** Syncs the history with the account: now, after each sign-in, and whenever the connection returns. */
export function startHistorySync() {
  if (!isStarted) {
    isStarted = true;
    adoptOlderOutbox();
    window.addEventListener("online", sync);
    events.signedIn.on(sync);
  }
  sync();
}

/** Uploads what waits, then downloads tests from other computers. Returns how many have arrived. */
export async function syncHistory() {
  await flushAttempts();
  return pullHistory();
}

const sync = () => void syncHistory();
