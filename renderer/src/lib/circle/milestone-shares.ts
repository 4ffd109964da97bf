import type { MilestoneClaim } from "#common/api/circle-records.ts";
import { ApiError } from "../api/client.ts";
import { singleFlight } from "../single-flight.ts";
import { drain, enqueue, type Outbox } from "../storage/outbox.ts";
import { stored } from "../storage/stored.ts";
import { circleApi } from "./circle-api.ts";

/** A share that has not reached the server yet. */
export interface WaitingShare {
  /** Its offer's. */
  key: string;
  claim: MilestoneClaim;
  /** How often it was sent again in vain. */
  tries: number;
}

const MOST_TRIES = 10;
const MOST_KEYS = 200;

const outbox: Outbox<WaitingShare> = {
  stored: stored.circleOutbox,
  limit: 20,
  identify: ({ key }) => key,
  send: ({ claim }) => circleApi.shareMilestone(claim),
  // The student was told that it goes out once they are online: only a server that answers uses the tries up.
  afterFailure: { 0: "stop", 401: "retry", 429: "retry", server: "retry", refused: "drop" },
  failedAgain: (share) => (share.tries < MOST_TRIES ? { ...share, tries: share.tries + 1 } : null),
};

/** "queued" when it goes out later; fails with the server's refusal, after which it can be offered again. */
export async function share(key: string, claim: MilestoneClaim) {
  // Written first, so that a share survives whatever happens while it is on its way.
  takeOut(key);
  const isKept = enqueue(outbox, [{ key, claim, tries: 0 }]);
  try {
    await circleApi.shareMilestone(claim);
  } catch (failure) {
    if (isKept && !isRefusal(failure)) {
      remember(key);
      return "queued";
    }
    takeOut(key);
    throw failure;
  }
  takeOut(key);
  remember(key);
  return "sent";
}

/** Sends again what waits. */
export const flushShares = singleFlight(async () => {
  await drain(outbox);
});

/** The offers that were shared or declined, and are not made again. */
export const sharedKeys = () => stored.circleShared.read();

export const declineShare = (key: string) => remember(key);

function remember(key: string) {
  const known = sharedKeys();
  if (!known.includes(key)) stored.circleShared.keep([...known, key].slice(-MOST_KEYS));
}

function takeOut(key: string) {
  const others = outbox.stored.read().filter((share) => share.key !== key);
  if (others.length > 0) outbox.stored.keep(others);
  else outbox.stored.remove();
}

/** Here also when the session has ended: the student stands before the button and can sign in. */
const isRefusal = (failure: unknown) =>
  failure instanceof ApiError && !failure.isNetworkError && failure.status < 500 && failure.status !== 429;
