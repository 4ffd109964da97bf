import { events } from "~/lib/events.ts";
import { getUser, isSignedIn } from "~/lib/session.ts";
import { stored } from "~/lib/stored.ts";

export interface HistorySyncStatus {
  /** Uploads of the signed-in student that are still to be sent. */
  waiting: number;
  running: boolean;
  /** When the account was last seen to hold everything, in epoch milliseconds. */
  confirmedAt: number | null;
  problem: null | "signin" | "offline" | "server";
}

let state: Omit<HistorySyncStatus, "waiting"> = { running: false, confirmedAt: null, problem: null };

export const historySyncStatus = (): HistorySyncStatus => ({ ...state, waiting: waitingCount() });

export function changeSyncStatus(change: Partial<typeof state>) {
  state = { ...state, ...change };
  events.syncStatus.send();
}

/** Whose results are uploaded now; nothing when nobody is signed in. */
export function currentOwner() {
  const user = isSignedIn() ? getUser() : null;
  return user?.id || user?.email;
}

function waitingCount() {
  const owner = currentOwner();
  return owner ? stored.attemptOutbox.read().filter((item) => item.owner === owner).length : 0;
}
