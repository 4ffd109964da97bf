import { attempts } from "#common/api/attempts.ts";
import type { AnswerOf } from "#common/api/endpoint.ts";
import { call } from "~/lib/api/call.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { singleFlight } from "~/lib/single-flight.ts";
import { deliver, enqueue, type Outbox, statusOf } from "~/lib/storage/outbox.ts";
import { stored } from "~/lib/storage/stored.ts";
import type { TestResult } from "../results.ts";
import { type AttemptPayload, attemptPayloads } from "./attempt-payloads.ts";
import { getTestHistory, inPlaceOfOldest } from "./history.ts";
import { pulledVersion, rememberVersion } from "./pulled-version.ts";
import { changeSyncStatus, currentOwner } from "./sync-status.ts";

export interface AttemptOutboxItem {
  /** Who took the test. It is never sent under another account. */
  owner: string;
  payload: AttemptPayload;
  /** Failed tries. */
  attempts: number;
}

/** As the outbox of earlier versions holds it. */
export interface OlderOutboxItem {
  owner?: string;
  payload?: AttemptPayload;
  tries?: unknown;
}

const outbox: Outbox<AttemptOutboxItem> = {
  stored: stored.attemptOutbox,
  limit: 100,
  identify: ({ owner, payload }) => `${owner} ${payload.id}`,
  send: ({ payload }) =>
    call(attempts.add, { body: withEntry(payload) }).then(followVersion, noteServerTrouble),
  afterFailure: { 0: "stop", 401: "stop", 408: "retry", 429: "stop", server: "retry", refused: "drop" },
  failedAgain: (item) => (item.attempts < 20 ? { ...item, attempts: item.attempts + 1 } : null),
};

/** Puts a result into the outbox and starts an upload. Without an account there is nowhere to send it. */
export function queueAttempt(result: TestResult, payloads = attemptPayloads(result)) {
  const owner = currentOwner();
  if (!owner) return;
  const items = payloads.map((payload) => ({ owner, payload: withoutEntry(payload), attempts: 0 }));
  const isWaiting = inPlaceOfOldest(() => enqueue(outbox, items));
  // What found no room to wait in has this one try.
  void (isWaiting ? flushAttempts() : deliver(outbox, items));
}

/** Uploads what waits. */
export const flushAttempts = singleFlight(() => upload().finally(() => changeSyncStatus({ running: false })));

async function upload() {
  if (!currentOwner() || !isSignedIn()) return;
  changeSyncStatus({ running: true });
  const tried = new Set<string>();
  const isUntried = (item: AttemptOutboxItem) =>
    isSignedIn() && item.owner === currentOwner() && !tried.has(outbox.identify(item));
  const untried = () => outbox.stored.read().filter(isUntried);
  let stoppedBy: number | null = null;
  // What is handed in while others are sent goes with them: nobody else may start an upload for hours.
  for (let items = untried(); items.length > 0 && stoppedBy === null; items = untried()) {
    for (const item of items) tried.add(outbox.identify(item));
    ({ stoppedBy } = await deliver(outbox, items));
  }
  changeSyncStatus({ problem: stoppedBy === null ? null : stoppedBy === 401 ? "signin" : "offline" });
}

/** What this computer sent itself it need not fetch, unless others have sent something in between. */
function followVersion({ versionBefore, version }: AnswerOf<typeof attempts.add>) {
  if (versionBefore && versionBefore === pulledVersion()) rememberVersion(version);
}

/** The upload goes on with the next result, so this is seen only until it ends. */
function noteServerTrouble(failure: unknown): never {
  if (statusOf(failure) === 408 || statusOf(failure) >= 500) changeSyncStatus({ problem: "server" });
  throw failure;
}

/** The questions stand in the history; a second copy of them would fill the storage of a student who is offline. */
function withoutEntry({ details, ...payload }: AttemptPayload): AttemptPayload {
  const { entry: _, ...others } = details;
  return { ...payload, details: others };
}

function withEntry(payload: AttemptPayload) {
  const result = getTestHistory().find(({ id }) => id === payload.details.resultId);
  const sent = result && attemptPayloads(result).find(({ id }) => id === payload.id);
  return { ...payload, details: { ...sent?.details, ...payload.details } };
}

export function adoptOlderOutbox() {
  const older = stored.olderAttemptOutbox.read();
  if (older.length === 0) return;
  const known = new Set(outbox.stored.read().map(outbox.identify));
  const items = older.flatMap(({ owner, payload, tries }) => {
    if (!owner || !payload?.id) return [];
    const item = { owner, payload, attempts: Number(tries) || 0 };
    const isNew = !known.has(outbox.identify(item));
    known.add(outbox.identify(item));
    return isNew ? [item] : [];
  });
  if (items.length === 0 || enqueue(outbox, items)) stored.olderAttemptOutbox.remove();
}
