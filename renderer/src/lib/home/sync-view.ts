import { pullHistory } from "../practice/history/history-pull.ts";
import { type SyncProgress, syncProgress } from "../practice/history/sync-status.ts";
import { sendWaitingResults } from "../practice/history/waiting-results.ts";
import { flushQuestionReports, type QuestionReport } from "../practice/sitting/question-reports.ts";
import { stored } from "../storage/stored.ts";
import { type SyncState, syncStore } from "../sync-store.ts";
import { counted } from "../words/counted.ts";

/** Whether the student's work on this computer has reached their account. */
export interface SyncView {
  state: "synced" | "syncing" | "waiting" | "offline" | "attention" | "unchecked";
  results: number;
  reports: number;
  waiting: number;
  /** Test results that the server didn't accept. */
  refused: number;
  confirmedAt: number | null;
  problem: SyncProgress["problem"];
}

/** Sends all waiting results and reports, then fetches results from other computers. */
export async function syncNow() {
  await Promise.allSettled([sendWaitingResults(), flushQuestionReports()]);
  await pullHistory();
}

export const readSyncView = () =>
  syncViewOf(syncStore.getState(), stored.questionReportOutbox.read(), syncProgress());

export function syncViewOf(
  { online, pendingResults: results, refusedResults: refused }: SyncState,
  { length: reports }: QuestionReport[],
  { running, confirmedAt, problem }: SyncProgress,
): SyncView {
  const waiting = results + reports;
  const view = { results, reports, waiting, refused, confirmedAt, problem };
  return { ...view, state: stateOf(view, running, online) };
}

export function stateOf(
  { waiting, refused, confirmedAt, problem }: Omit<SyncView, "state">,
  isRunning: boolean,
  isOnline: boolean,
): SyncView["state"] {
  if (!isOnline || problem === "offline") return "offline";
  if (isRunning) return "syncing";
  if (problem) return "attention";
  if (waiting > 0) return "waiting";
  if (refused > 0) return "attention";
  return confirmedAt ? "synced" : "unchecked";
}

export function syncStateLabel(state: SyncView["state"], waiting: number) {
  switch (state) {
    case "synced":
      return "Everything is saved";
    case "syncing":
      return "Syncing";
    case "waiting":
      return `${counted(waiting, "item")} waiting to sync`;
    case "offline":
      return waiting > 0 ? `Offline, ${waiting} waiting` : "Offline";
    case "attention":
      return "Sync needs your attention";
    case "unchecked":
      return "Not checked yet";
  }
}

/** Returns what a student should know before she signs out. */
export function beforeSigningOut({ state, results, refused, reports } = readSyncView()) {
  const unsent = [
    results + refused > 0 && counted(results + refused, "test result"),
    reports > 0 && counted(reports, "question report"),
  ].filter(Boolean);
  return [
    state === "offline" && "You're offline.",
    "Your work stays on this computer, but you need a connection to sign in again.",
    unsent.length > 0 && `Not on your account yet: ${unsent.join(" and ")}.`,
    state === "synced" && "Your test results are also on your account.",
  ]
    .filter(Boolean)
    .join(" ");
}

export function savedAgo(savedAt: number, now = Date.now()) {
  const minutes = Math.floor((now - savedAt) / 60_000);
  if (minutes < 1) return "just now";
  const time = minutes < 60 ? counted(minutes, "minute") : counted(Math.floor(minutes / 60), "hour");
  return `${time} ago`;
}
