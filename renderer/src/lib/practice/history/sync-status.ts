import { events } from "~/lib/events.ts";
import { getUser, isSignedIn } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";

export interface HistorySyncStatus {
  /** Uploads of the signed-in student that are still to be sent. */
  waiting: number;
  running: boolean;
  /** When the account was last seen to hold everything, in epoch milliseconds. */
  confirmedAt: number | null;
  problem: null | "signin" | "offline" | "server";
}

export type SyncProgress = Omit<HistorySyncStatus, "waiting">;

let state: SyncProgress = { running: false, confirmedAt: null, problem: null };

/** How the exchange with the account stands; the same record until it changes. */
export const syncProgress = () => state;

export const historySyncStatus = (): HistorySyncStatus => ({ ...state, waiting: waitingUploads().length });

export function changeSyncStatus(change: Partial<SyncProgress>) {
  state = { ...state, ...change };
  events.syncStatus.send();
}

/** Whose results are uploaded; nothing without an account. Who has to sign in again goes on collecting them. */
export function currentOwner() {
  const user = isSignedIn() ? getUser() : stored.endedSession.read();
  return user?.id || user?.email;
}

/** How many tests these uploads belong to: each of a test's subjects goes up by itself. */
export const waitingTestCount = () =>
  new Set(waitingUploads().map(({ payload }) => payload.details.resultId)).size;

function waitingUploads() {
  const owner = currentOwner();
  return owner ? stored.attemptOutbox.read().filter((item) => item.owner === owner) : [];
}
