import { bridge } from "../bridge.ts";
import { events } from "../events.ts";
import { singleFlight } from "../single-flight.ts";
import { syncStore } from "../sync-store.ts";
import { beginContentSyncAnew, syncUnifiedContent } from "./content-sync.ts";

const RETRY_AFTER_MS = [30_000, 60_000, 120_000];
/** Within this time the next of several installs has begun. */
const NEXT_INSTALL_MS = 1000;

let isStarted = false;
let retries = 0;
let nextRetry: ReturnType<typeof setTimeout> | undefined;
let installs = 0;
let isSyncDue = false;

/** Brings lessons, notes, cards and the rest up to date, and says in the sync store how that goes. */
export const runContentSync = singleFlight(async () => {
  clearTimeout(nextRetry);
  const { setContent } = syncStore.getState();
  if (!navigator.onLine) return setContent("idle");

  setContent("syncing");
  const { ok, error = "failed" } = await syncUnifiedContent();
  if (ok) {
    retries = 0;
    return setContent("synced");
  }
  setContent("failed", error);
  if (retries === 0) bridge()?.log("warn", "[content-sync]", error);
  const delay = RETRY_AFTER_MS[retries];
  if (delay === undefined || isFinal(error)) return;
  retries++;
  nextRetry = setTimeout(runContentSync, delay);
});

export function startContentSyncOnce() {
  if (isStarted) return;
  isStarted = true;
  void runContentSync();
  // What was refused to somebody who wasn't signed in.
  events.signedIn.on(onReconnectSync);
}

export function onReconnectSync() {
  const { content } = syncStore.getState();
  if (content !== "failed" && content !== "idle") return;
  retries = 0;
  void runContentSync();
}

/**
 * Brings what the server has for a subject beside its package. Several are often installed one after the
 * other: the sync waits for the last, as it would begin anew after each and take the line from the next.
 */
export async function followedBySync<Result>(install: Promise<Result>) {
  installs++;
  try {
    const result = await install;
    beginContentSyncAnew();
    isSyncDue = true;
    return result;
  } finally {
    installs--;
    setTimeout(syncAfterLastInstall, NEXT_INSTALL_MS);
  }
}

function syncAfterLastInstall() {
  if (installs > 0 || !isSyncDue) return;
  isSyncDue = false;
  void runContentSync();
}

/** Refused: asking again would not change the answer, unless it was only too early. */
const isFinal = (error: string) => /HTTP 4(?!29)\d\d/.test(error);
