import type { SentIn } from "#common/api/endpoint.ts";
import { results } from "#common/api/results.ts";
import { drain, flushAndRetry, type Outbox } from "~/lib/storage/outbox.ts";
import { stored } from "~/lib/storage/stored.ts";
import { call } from "../../api/call.ts";

/** A result that an earlier version hasn't sent. New results wait in the outbox of attempt-upload.ts. */
export interface WaitingResult {
  id: string;
  payload: unknown;
  attempts: number;
}

const MAX_TRIES = 12;

const outbox: Outbox<WaitingResult> = {
  stored: stored.olderResultsOutbox,
  limit: 100,
  identify: ({ id }) => id,
  send: ({ payload }) => call(results.submit, { body: payload as SentIn<typeof results.submit, "body"> }),
  // 401 keeps the result: being signed out doesn't mean that the server refused it.
  afterFailure: {
    // Being offline must not discard results: only a reply from the server uses up a try.
    0: "stop",
    401: "keep",
    408: "keep",
    429: "retry",
    server: "retry",
    refused: "drop",
  },
  failedAgain: (result) => {
    const attempts = result.attempts + 1;
    return attempts < MAX_TRIES ? { ...result, attempts } : null;
  },
};

export const olderResultCount = () => stored.olderResultsOutbox.read().length;

export const { flush: flushOlderResults, retry: retryOlderResults } = flushAndRetry<WaitingResult>((isDue) =>
  drain(outbox, isDue),
);
