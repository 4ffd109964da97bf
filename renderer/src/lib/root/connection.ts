import { events } from "../events.ts";
import { refreshFlags } from "../flags.ts";
import { retryAttempts } from "../practice/history/attempt-upload.ts";
import { pullHistory } from "../practice/history/history-pull.ts";
import { flushOlderResults, retryOlderResults } from "../practice/history/older-results-outbox.ts";
import { syncProgress } from "../practice/history/sync-status.ts";
import { flushQuestionReports } from "../practice/sitting/question-reports.ts";
import { onReconnectSync } from "../subjects/content-sync-runner.ts";
import { watchConnectivity } from "../sync-store.ts";

/** If Wi-Fi stays connected without data, the browser sends no "online" event when the data returns. */
const RETRY_AFTER_MS = 300_000;

/** Catches up when the connection returns, and some time after a request without an answer. */
export function watchConnection() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stopListening = events.unanswered.on(() => {
    timer ??= setTimeout(() => {
      timer = undefined;
      void retry();
    }, RETRY_AFTER_MS);
  });
  const stopWatching = watchConnectivity(() => catchUp(flushOlderResults));
  return () => {
    clearTimeout(timer);
    stopListening();
    stopWatching();
  };
}

async function retry() {
  await retryAttempts();
  await pullHistory();
  if (syncProgress().problem !== "offline") catchUp(retryOlderResults);
}

function catchUp(sendOlderResults: () => Promise<unknown>) {
  onReconnectSync();
  void sendOlderResults();
  void flushQuestionReports();
  void refreshFlags();
}
