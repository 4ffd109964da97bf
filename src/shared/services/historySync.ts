import { type AttemptPayload, attemptPayloads } from "~/lib/practice/history/attempt-payloads.ts";
import {
  adoptOlderOutbox,
  flushAttempts,
  queueAttempt as queue,
} from "~/lib/practice/history/attempt-upload.ts";
import { pullHistory } from "~/lib/practice/history/history-pull.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { stored } from "~/lib/storage/stored.ts";

/** Uploads the student's tests to their account and downloads those from other computers. */
export const ZadadoviDodidez = {
  queueAttempt: (result: TestResult) => queue(result, _attemptPayloads(result)),
  flush,
  pull: async () => (await pullHistory()) > 0,
  sync,
  _attemptPayloads,
  OUTBOX_KEY: stored.attemptOutbox.key,
};

window.addEventListener("online", () => void sync());

function flush() {
  adoptOlderOutbox();
  return flushAttempts();
}

/** Returns true if it downloaded tests that this computer didn't have. */
async function sync() {
  await ZadadoviDodidez.flush();
  return ZadadoviDodidez.pull();
}

/** Older versions of these pages only download tests with this format. */
const FORMAT = "dt1";

function _attemptPayloads(result: TestResult): AttemptPayload[] {
  return attemptPayloads(result).map((payload) => ({
    ...payload,
    mode: isPaper(result.mode, payload.mode) ? "past_paper" : payload.mode,
    details: { ...payload.details, fmt: FORMAT },
  }));
}

/** In these pages the mode itself says whether a test was a past paper. */
const isPaper = (mode: string, sentAs: AttemptPayload["mode"]) =>
  /paper/i.test(mode) && sentAs !== "mock" && sentAs !== "exam";
