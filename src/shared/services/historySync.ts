import { subKey } from "#common/slugs.ts";
import { type AttemptPayload, attemptPayloads } from "~/lib/practice/history/attempt-payloads.ts";
import { outboxIn, withoutEntry } from "~/lib/practice/history/attempt-upload.ts";
import { writeOrEvictResults } from "~/lib/practice/history/history.ts";
import { pullResults } from "~/lib/practice/history/history-pull.ts";
import { currentOwner } from "~/lib/practice/history/sync-status.ts";
import { getSubQuestions, type TestResult } from "~/lib/practice/results.ts";
import { singleFlight } from "~/lib/single-flight.ts";
import { deliver, enqueue, sender } from "~/lib/storage/outbox.ts";
import { stored } from "~/lib/storage/stored.ts";
import { publish } from "../../core/publish.ts";

/** If the student uses the other pages next, those take over what waits here. */
const outbox = outboxIn(stored.legacyAttemptOutbox);

/** Uploads the student's tests to their account and downloads those from other computers. */
export const ZadadoviDodidez = {
  queueAttempt,
  flush: sender(outbox),
  pull: singleFlight(async () => (await pullResults(stored.legacyPulledVersion, isFromLegacyPage)) > 0),
  sync,
  _attemptPayloads,
  OUTBOX_KEY: stored.legacyAttemptOutbox.key,
};
publish({ ZadadoviDodidez });

window.addEventListener("online", () => void sync());

/** Marks the tests that were taken on these pages. They don't download any others. */
const FORMAT = "dt1";

const isFromLegacyPage = ({ fmt }: Record<string, unknown>) => fmt === FORMAT;

/**
 * Subjects in the order of the result. Only the test passes them: the pages' own results have their questions under the
 * usual keys.
 */
type SubjectList = { id: string; name: string }[];

/** Puts a result into the outbox and starts an upload. Does nothing without an account. */
function queueAttempt(result: TestResult, subjects?: SubjectList) {
  const owner = currentOwner();
  if (!owner) return;
  const items = _attemptPayloads(result, subjects).map((payload) => ({
    owner,
    // The history has the questions already: a copy would fill the storage of a student who is offline.
    payload: withoutEntry(payload),
  }));
  const isWaiting = writeOrEvictResults(() => enqueue(outbox, items));
  // If the outbox is full, send once now.
  void (isWaiting ? ZadadoviDodidez.flush() : deliver(outbox, items));
}

/** Returns true if it downloaded tests that this computer didn't have. */
async function sync() {
  await ZadadoviDodidez.flush();
  return ZadadoviDodidez.pull();
}

function _attemptPayloads(result: TestResult, subjects: SubjectList = []): AttemptPayload[] {
  return attemptPayloads(withKeysOf(subjects, result)).map((payload) => ({
    ...payload,
    mode: isPaper(result.mode, payload.mode) ? "past_paper" : payload.mode,
    correct: Math.min(payload.correct, payload.total),
    timeTakenSeconds: Math.max(0, payload.timeTakenSeconds),
    questionIds: payload.questionIds.slice(0, 500),
    // Unlike the other pages, these send no letter after "E".
    answers: Object.fromEntries(Object.entries(payload.answers).filter(([, letter]) => letter <= "E")),
    details: { ...payload.details, ...(payload.details.entry && { entry: result }), fmt: FORMAT },
  }));
}

/** Stores the questions under the keys in which `attemptPayloads` looks for them. */
const withKeysOf = (subjects: SubjectList, result: TestResult): TestResult => ({
  ...result,
  questions: Object.fromEntries(
    result.subjects.map(({ name }, position) => [
      subKey(name),
      result.questions?.[subjects[position]?.id ?? ""] ?? getSubQuestions(result, name),
    ]),
  ),
});

/** In these pages the mode itself says whether a test was a past paper. */
const isPaper = (mode: string, sentAs: AttemptPayload["mode"]) =>
  /paper/i.test(mode) && sentAs !== "mock" && sentAs !== "exam";
