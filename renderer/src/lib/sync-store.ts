import { createStore } from "zustand/vanilla";

export interface SyncState {
  online: boolean;
  content: "idle" | "syncing" | "synced" | "failed";
  contentError: string | null;
  /** Number of test results that haven't been uploaded. */
  pendingResults: number;
  isDiskFull: boolean;
  setOnline(online: boolean): void;
  setContent(content: SyncState["content"], error?: string | null): void;
  setPendingResults(count: number): void;
}

/** The state of synchronisation, shown in the frame. */
export const syncStore = createStore<SyncState>((set) => ({
  online: navigator.onLine,
  content: "idle",
  contentError: null,
  pendingResults: 0,
  isDiskFull: false,
  setOnline: (online) => set({ online }),
  setContent: (content, contentError = null) => set({ content, contentError }),
  setPendingResults: (pendingResults) => set({ pendingResults }),
}));

/** Some requests may always fail while others succeed. Without a pause, each success would repeat the failed uploads. */
const RETRY_PAUSE_MS = 300_000;
let isRetryDue = false;
let lastRetryAt = Number.NEGATIVE_INFINITY;

/**
 * Call this after each request to our server. If Wi-Fi stays connected without data, the browser sends no "online" event
 * when the data returns, so the first answer after a failure sends it.
 */
export function reportConnection(isAnswered: boolean) {
  const { online, setOnline } = syncStore.getState();
  if (online !== isAnswered) {
    setOnline(isAnswered);
    isRetryDue = true;
  }
  // Not `Date.now`: the computer's clock may be corrected.
  const now = performance.now();
  if (!isAnswered || !isRetryDue || now - lastRetryAt < RETRY_PAUSE_MS) return;
  isRetryDue = false;
  lastRetryAt = now;
  window.dispatchEvent(new Event("online"));
}

/** Keeps `online` up to date, and calls `onReconnect` when the connection returns. Returns a function that stops it. */
export function watchConnectivity(onReconnect: () => void) {
  const { setOnline } = syncStore.getState();
  const onOnline = () => {
    setOnline(true);
    onReconnect();
  };
  const onOffline = () => setOnline(false);
  setOnline(navigator.onLine);
  window.addEventListener("online", onOnline);
  window.addEventListener("offline", onOffline);
  return () => {
    window.removeEventListener("online", onOnline);
    window.removeEventListener("offline", onOffline);
  };
}
