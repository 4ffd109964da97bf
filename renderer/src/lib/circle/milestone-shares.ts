import type { MilestoneClaim } from "#common/api/circle-records.ts";
import { ApiError } from "../api/client.ts";
import { singleFlight } from "../single-flight.ts";
import { drain, enqueue, type Outbox } from "../storage/outbox.ts";
import { stored } from "../storage/stored.ts";
import { circleApi } from "./circle-api.ts";

/** A share in the outbox. */
export interface WaitingShare {
  /** The offer's key. */
  key: string;
  claim: MilestoneClaim;
}

const MAX_KEYS = 200;

const outbox: Outbox<WaitingShare> = {
  stored: stored.circleOutbox,
  limit: 20,
  identify: ({ key }) => key,
  send: ({ claim }) => circleApi.shareMilestone(claim),
};

/** Resolves to "queued" if it will be sent later. Rejects if the server refuses it; it can then be offered again. */
export async function share(key: string, claim: MilestoneClaim) {
  // Stored before sending, so that it isn't lost if the application ends meanwhile.
  takeOut(key);
  const isKept = enqueue(outbox, [{ key, claim }]);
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

/** Sends all shares in the outbox. */
export const flushShares = singleFlight(async () => {
  await drain(outbox);
});

/** Keys of shared or declined offers, which aren't offered again. */
export const sharedKeys = () => stored.circleShared.read();

export const declineShare = (key: string) => remember(key);

function remember(key: string) {
  const known = sharedKeys();
  if (!known.includes(key)) stored.circleShared.keep([...known, key].slice(-MAX_KEYS));
}

function takeOut(key: string) {
  const others = outbox.stored.read().filter((share) => share.key !== key);
  if (others.length > 0) outbox.stored.keep(others);
  else outbox.stored.remove();
}

/** True for errors that the student should see, including an ended session. */
const isRefusal = (failure: unknown) =>
  failure instanceof ApiError && !failure.isNetworkError && failure.status < 500 && failure.status !== 429;
