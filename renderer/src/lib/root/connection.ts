import { sendWaitingProfile } from "../account/profile-outbox.ts";
import { events } from "../events.ts";
import { refreshFlags } from "../flags.ts";
import { pullHistory } from "../practice/history/history-pull.ts";
import { syncHistory } from "../practice/history/history-sync.ts";
import { flushOlderResults } from "../practice/history/older-results-outbox.ts";
import { syncProgress } from "../practice/history/sync-status.ts";
import { flushQuestionReports } from "../practice/sitting/question-reports.ts";
import { onReconnectSync } from "../subjects/content-sync-runner.ts";
import { watchConnectivity } from "../sync-store.ts";

/** If Wi-Fi stays connected without data, the browser sends no "online" event when the data returns. */
const RETRY_AFTER_MS = 300_000;

/** Catches up when the connection returns, and some time after a request without an answer. */
export function watchConnection() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  function retryLater() {
    timer ??= setTimeout(async () => {
      const isBack = await retry();
      timer = undefined;
      if (!isBack) retryLater();
    }, RETRY_AFTER_MS);
  }
  const stopListening = events.unanswered.on(retryLater);
  const stopWatching = watchConnectivity(catchUp);
  return () => {
    clearTimeout(timer);
    stopListening();
    stopWatching();
  };
}

/** Returns false if the server still can't be reached. */
async function retry() {
  // A short request first: without a connection or session, whole examinations would be sent in vain, again and again.
  await pullHistory();
  if (syncProgress().problem === null) await syncHistory();
  if (!isConnected()) return false;
  catchUp();
  return true;
}

const isConnected = () => [null, "signin"].includes(syncProgress().problem);

function catchUp() {
  onReconnectSync();
  void flushOlderResults();
  void flushQuestionReports();
  void sendWaitingProfile();
  void refreshFlags();
}
