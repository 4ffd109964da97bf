import { attempts } from "#common/api/attempts.ts";
import type { ResponseOf } from "#common/api/endpoint.ts";
import { call } from "~/lib/api/call.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { deliver, enqueue, flushAndRetry, type Outbox, statusOf } from "~/lib/storage/outbox.ts";
import { stored } from "~/lib/storage/stored.ts";
import type { TestResult } from "../results.ts";
import { type AttemptPayload, attemptPayloads } from "./attempt-payloads.ts";
import { getTestHistory, writeOrEvictResults } from "./history.ts";
import { pulledVersion, rememberVersion } from "./pulled-version.ts";
import { changeSyncStatus, currentOwner } from "./sync-status.ts";

export interface AttemptOutboxItem {
  /** The student who took the test. It is never sent under another account. */
  owner: string;
  payload: AttemptPayload;
  /** Number of failed tries. */
  attempts: number;
}

/** An item in the outbox of the legacy pages. */
export interface LegacyOutboxItem {
  owner: string;
  payload: AttemptPayload;
  /** Number of failed tries. Older items may lack it. */
  tries?: number;
}

const outbox: Outbox<AttemptOutboxItem> = {
  stored: stored.attemptOutbox,
  limit: 100,
  identify: ({ owner, payload }) => `${owner} ${payload.id}`,
  send: ({ payload }) =>
    call(attempts.add, { body: withEntry(payload) }).then(skipOwnUpload, reportServerError),
  afterFailure: { 0: "stop", 401: "stop", 408: "retry", 429: "stop", server: "retry", refused: "drop" },
  failedAgain: (item) => (item.attempts < 20 ? { ...item, attempts: item.attempts + 1 } : null),
};

/** Puts a result into the outbox and starts an upload. Does nothing without an account. */
export function queueAttempt(result: TestResult) {
  const owner = currentOwner();
  if (!owner) return;
  const items = attemptPayloads(result).map((payload) => ({
    owner,
    payload: withoutEntry(payload),
    attempts: 0,
  }));
  const isWaiting = writeOrEvictResults(() => enqueue(outbox, items));
  // If the outbox is full, send once now.
  void (isWaiting ? flushAttempts() : deliver(outbox, items));
}

export const { flush: flushAttempts, retry: retryAttempts } = flushAndRetry<AttemptOutboxItem>((isDue) =>
  upload(isDue).finally(() => changeSyncStatus({ running: false })),
);

async function upload(isDue: (item: AttemptOutboxItem) => boolean) {
  if (!currentOwner() || !isSignedIn()) return;
  changeSyncStatus({ running: true });
  const tried = new Set<string>();
  const isUntried = (item: AttemptOutboxItem) =>
    isSignedIn() && item.owner === currentOwner() && !tried.has(outbox.identify(item));
  const untried = () => outbox.stored.read().filter(isUntried).filter(isDue);
  let stoppedBy: number | null = null;
  // Read the outbox again after each round: results that were added meanwhile would wait for the next upload.
  for (let items = untried(); items.length > 0 && stoppedBy === null; items = untried()) {
    for (const item of items) tried.add(outbox.identify(item));
    ({ stoppedBy } = await deliver(outbox, items));
  }
  changeSyncStatus({ problem: stoppedBy === null ? null : stoppedBy === 401 ? "signin" : "offline" });
}

/** If the server had nothing new before this upload, neither set of pages has to download anything after it. */
export function skipOwnUpload({ versionBefore, version }: ResponseOf<typeof attempts.add>) {
  for (const place of [stored.pulledVersion, stored.legacyPulledVersion]) {
    if (versionBefore && versionBefore === pulledVersion(place)) rememberVersion(version, place);
  }
}

/** Shows the problem only during this upload, which continues with the next result. */
function reportServerError(failure: unknown): never {
  if (statusOf(failure) === 408 || statusOf(failure) >= 500) changeSyncStatus({ problem: "server" });
  throw failure;
}

/**
 * Removes the questions, which the history has already: a copy would fill the storage of a student who is offline.
 */
export function withoutEntry({ details, ...payload }: AttemptPayload): AttemptPayload {
  const { entry: _, ...others } = details;
  return { ...payload, details: others };
}

export function withEntry(payload: AttemptPayload) {
  const result = getTestHistory().find(({ id }) => id === payload.details.resultId);
  const sent = result && attemptPayloads(result).find(({ id }) => id === payload.id);
  return { ...payload, details: { ...sent?.details, ...payload.details } };
}

/** Takes over the results that wait on the legacy pages. */
export function adoptLegacyOutbox() {
  const waiting = stored.legacyAttemptOutbox.read();
  if (waiting.length === 0) return;
  const known = new Set(outbox.stored.read().map(outbox.identify));
  const items = waiting.flatMap(({ owner, payload, tries }) => {
    if (!owner || !payload.id) return [];
    const item = { owner, payload, attempts: Number(tries) || 0 };
    const isNew = !known.has(outbox.identify(item));
    known.add(outbox.identify(item));
    return isNew ? [item] : [];
  });
  if (items.length === 0 || enqueue(outbox, items)) stored.legacyAttemptOutbox.remove();
}
