/** Limit in characters for finished tests in local storage, which holds 5.2 million; other work needs the rest. */
export const HISTORY_ROOM = 3_500_000;

/** Older tests keep only their scores, so that the history can be written quickly after years of practice. */
const WITH_QUESTIONS = 50;

/** Key of the test results that wait for their upload. */
export const UPLOADS_KEY = "vazuzevu_history_outbox";
/** Key of those that wait on the legacy pages. */
export const LEGACY_UPLOADS_KEY = "vazuzevu_attempt_outbox";

interface Result {
  id: string;
  questions?: unknown;
}

/** The part of an upload that names its result. */
interface Upload {
  payload: { details: { resultId: string } };
  isRefused?: true;
}

interface Fitting<R> {
  /** Waiting uploads, which get their questions from the history. */
  uploads: Upload[];
  write(fitting: R[]): boolean;
}

/**
 * Writes the results, newest first, so that they fit into the limit and the storage. The oldest questions go first, and
 * those of waiting uploads after all others. Scores only go if no questions are left. Returns false if there isn't even
 * room for the newest result, which stays whole.
 */
export function writeFitting<R extends Result>(results: R[], { uploads, write }: Fitting<R>) {
  const due = uploads.filter(({ isRefused }) => !isRefused);
  const waiting = new Set(due.map(({ payload }) => payload.details.resultId));
  for (const fitting of everShorter(results, waiting)) if (write(fitting)) return true;
  return false;
}

/** Yields the results within the limit, then a fifth shorter each time, as nobody knows how much room there is. */
function* everShorter<R extends Result>(results: R[], waiting: Set<string>) {
  const kept = new Map(results.map((result) => [result, result]));
  let length = lengthOf(results);
  let room = HISTORY_ROOM;
  function removeQuestions(result: R) {
    const { questions, ...scores } = result;
    if (questions) length -= lengthOf(questions);
    kept.set(result, scores as R);
  }
  const isWaiting = ({ id }: R) => waiting.has(id);
  const isUploaded = (result: R) => !isWaiting(result);
  const oldestFirst = results.slice(1).reverse();

  results.slice(WITH_QUESTIONS).filter(isUploaded).forEach(removeQuestions);
  for (const result of [...oldestFirst.filter(isUploaded), ...oldestFirst.filter(isWaiting)]) {
    if (length <= room) {
      yield [...kept.values()];
      room = 0.8 * length;
    }
    if (kept.get(result) === result) removeQuestions(result);
  }
  // All scores are tried once before any of them goes.
  room = HISTORY_ROOM;
  for (const result of oldestFirst) {
    if (length <= room) {
      yield [...kept.values()];
      room = 0.8 * length;
    }
    length -= lengthOf(kept.get(result));
    kept.delete(result);
  }
  yield [...kept.values()];
}

const lengthOf = (value: unknown) => JSON.stringify(value).length;
