import { attempts } from "#common/api/attempts.ts";
import { isRecord } from "#common/is-record.ts";
import { oneAtATime } from "~/lib/one-at-a-time.ts";
import { drain, enqueue, type Outbox } from "~/lib/outbox.ts";
import { type AttemptPayload, attemptPayloads, modeNamed } from "~/lib/practice/history/attempt-payloads.ts";
import {
  AFTER_FAILURE,
  MOST_TRIES,
  type OlderOutboxItem,
  withoutEntry,
} from "~/lib/practice/history/attempt-upload.ts";
import { getTestHistory } from "~/lib/practice/history/history.ts";
import { addToHistory } from "~/lib/practice/history/history-pull.ts";
import { currentOwner } from "~/lib/practice/history/sync-status.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { stored } from "~/lib/stored.ts";
import { VorovaduZuz } from "./apiClient.ts";

interface SubjectMeta {
  /** Under which the result has its questions. */
  id: string;
  name: string;
}

/** Marks the results that these pages wrote, which are the ones that they can show. */
const FORMAT = "dt1";
const MOST_QUESTIONS = 500;

const outbox: Outbox<OlderOutboxItem> = {
  stored: stored.olderAttemptOutbox,
  limit: 100,
  identify: ({ payload }) => payload?.id ?? "",
  async send({ payload }) {
    const { ok, status } = await VorovaduZuz.apiFetch(attempts.add.path, {
      method: "POST",
      body: payload && withEntry(payload),
    });
    if (!ok) throw { status };
  },
  afterFailure: AFTER_FAILURE,
  failedAgain: (item) => {
    const tries = Number(item.tries) || 0;
    return tries < MOST_TRIES ? { ...item, tries: tries + 1 } : null;
  },
};

/** The tests that the student took in these pages, on whichever computer: they go up, and come back down. */
export const ZadadoviDodidez = {
  queueAttempt,
  flush: oneAtATime(flush),
  pull,
  sync,
  _attemptPayloads,
  OUTBOX_KEY: outbox.stored.key,
};

window.addEventListener("online", () => void sync());

/** Puts a result into the outbox and starts an upload. Sent again, it takes the place of what waits of it. */
function queueAttempt(result: TestResult, subjects: SubjectMeta[]) {
  const owner = currentOwner();
  if (!owner || !Array.isArray(result.subjects)) return;
  const items = _attemptPayloads(result, subjects).map((payload) => {
    return { payload: withoutEntry(payload), tries: 0, owner };
  });
  const ids = new Set(items.map(outbox.identify));
  outbox.stored.keep(outbox.stored.read().filter((item) => !ids.has(outbox.identify(item))));
  enqueue(outbox, items);
  void ZadadoviDodidez.flush();
}

async function flush() {
  const owner = currentOwner();
  if (owner) await drain(outbox, (item) => item.owner === owner);
}

/** True when tests have come that this computer didn't have. */
async function pull() {
  if (!currentOwner()) return false;
  const { ok, data } = await VorovaduZuz.apiFetch<{ attempts?: unknown }>(
    `${attempts.newest.path}?limit=200`,
  );
  if (!ok || !Array.isArray(data?.attempts)) return false;
  const entries = data.attempts
    .map((attempt) => (isRecord(attempt) && isRecord(attempt.details) ? attempt.details : {}))
    .filter(({ fmt, entry }) => fmt === FORMAT && isRecord(entry) && typeof entry.id === "string")
    .map(({ entry }) => entry);
  return Boolean(addToHistory(entries));
}

async function sync() {
  await ZadadoviDodidez.flush();
  return pull();
}

function _attemptPayloads(result: TestResult, subjects: SubjectMeta[]): AttemptPayload[] {
  const { questions = {} } = result;
  const questionsAt = (position: number, name: string) =>
    questions[subjects[position]?.id ?? name] ?? questions[name] ?? [];
  return attemptPayloads(result, questionsAt).map(({ paper: _, collectionId: __, ...payload }) => ({
    ...payload,
    mode: modeOf(result.mode),
    correct: Math.min(payload.correct, payload.total),
    timeTakenSeconds: Math.max(payload.timeTakenSeconds, 0),
    questionIds: payload.questionIds.slice(0, MOST_QUESTIONS),
    answers: Object.fromEntries(Object.entries(payload.answers).filter(([, letter]) => letter <= "E")),
    details: { ...payload.details, fmt: FORMAT },
  }));
}

/** These pages know the past paper as a mode of its own. */
function modeOf(mode: string): AttemptPayload["mode"] {
  const known = modeNamed(mode);
  const isPaper = /paper/i.test(mode) && known !== "mock" && known !== "exam";
  return isPaper ? "past_paper" : known;
}

/** The whole result stands in the history, and goes along with its first subject. */
function withEntry(payload: AttemptPayload) {
  const result = getTestHistory().find(({ id }) => id === payload.details.resultId);
  const first = result && attemptPayloads(result)[0];
  if (first?.id !== payload.id) return payload;
  return { ...payload, details: { ...first.details, ...payload.details } };
}
