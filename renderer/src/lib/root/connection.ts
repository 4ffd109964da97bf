import { sendWaitingProfile } from "../account/profile-outbox.ts";
import { events } from "../events.ts";
import { refreshFlags } from "../flags.ts";
import { pullHistory } from "../practice/history/history-pull.ts";
import { syncHistory } from "../practice/history/history-sync.ts";
import { flushOlderResults } from "../practice/history/older-results-outbox.ts";
import { syncProgress, waitingUploads } from "../practice/history/sync-status.ts";
import { flushQuestionReports } from "../practice/sitting/question-reports.ts";
import { stored } from "../storage/stored.ts";
import { onReconnectSync } from "../subjects/content-sync-runner.ts";
import { watchConnectivity } from "../sync-store.ts";

/** If Wi-Fi stays connected without data, the browser sends no "online" event when the data returns. */
const RETRY_AFTER_MS = 300_000;

/** Catches up when the connection returns, and some time after a request without an answer. */
export function watchConnection() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pauseMs = RETRY_AFTER_MS;
  function retryLater() {
    timer ??= setTimeout(async () => {
      const outcome = await retry();
      timer = undefined;
      // What a school's filter always blocks must not use up the student's data.
      pauseMs = outcome === "blocked" ? 2 * pauseMs : RETRY_AFTER_MS;
      if (outcome !== "done") retryLater();
    }, pauseMs);
  }
  const stopListening = events.unanswered.on(retryLater);
  const stopWatching = watchConnectivity(catchUp);
  return () => {
    clearTimeout(timer);
    stopListening();
    stopWatching();
  };
}

/** Returns "blocked" if the server can be reached, but nothing of what waits has arrived there. */
async function retry(): Promise<"again" | "blocked" | "done"> {
  // A short request first: without a connection or session, whole examinations would be sent in vain, again and again.
  await pullHistory();
  const before = countWaiting();
  if (syncProgress().problem === null) await syncHistory();
  if (!isConnected()) return "again";
  await catchUp();
  const left = countWaiting();
  if (left === 0 || syncProgress().problem === "signin") return "done";
  return left < before ? "again" : "blocked";
}

const countWaiting = () =>
  waitingUploads().length + stored.questionReportOutbox.read().length + stored.profileOutbox.read().length;

const isConnected = () => [null, "signin"].includes(syncProgress().problem);

async function catchUp() {
  onReconnectSync();
  void refreshFlags();
  await Promise.allSettled([flushOlderResults(), flushQuestionReports(), sendWaitingProfile()]);
}
