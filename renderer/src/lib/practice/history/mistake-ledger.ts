import { stored } from "~/lib/storage/stored.ts";
import { questionsToday } from "../questions-today.ts";
import { flattenResultQuestions, type TestResult } from "../results.ts";
import { isAnswerCorrect, questionRowToStored, type StoredQuestion } from "../stored-question.ts";
import { getTestHistory } from "./history.ts";
import { writeOrEvict } from "./write-or-evict.ts";

/** A question that was wrong or left blank, and hasn't been answered correctly since. */
export interface MistakeEntry {
  /** Display name of the subject. */
  subject: string;
  question: StoredQuestion;
  wrongCount: number;
  lastWrongAt: string;
}

/** Keyed by question id. */
export type MistakeLedger = Record<string, MistakeEntry>;

/** A question as it was answered in one result. */
interface Appearance {
  subject: string;
  question: StoredQuestion;
  result: TestResult;
}

const LEDGER_LIMIT = 600;
const UNKNOWN_TIME = "1970-01-01T00:00:00.000Z";

/** Returns the mistakes, latest first. */
export const listMistakes = () => latestFirst(loadLedger());

export const mistakeCount = () => Object.keys(loadLedger()).length;

/** Groups questions by the subject's display name, as `buildRetrySession` expects them. */
export function mistakesBySubject(mistakes = listMistakes()) {
  const bySubject: Record<string, StoredQuestion[]> = {};
  for (const { subject, question } of mistakes) {
    bySubject[subject] ??= [];
    bySubject[subject].push(question);
  }
  return bySubject;
}

/** Returns the mistake's place in the ledger, so that it can be restored there. */
export function dismissMistake(questionId: string) {
  const ledger = loadLedger();
  const { [questionId]: _dismissed, ...others } = ledger;
  writeLedger(others);
  return Object.keys(ledger).indexOf(questionId);
}

export const restoreMistake = (mistake: MistakeEntry, place = 0) =>
  writeLedger(
    Object.fromEntries(Object.entries(loadLedger()).toSpliced(place, 0, [mistake.question.id, mistake])),
  );

/** Updates the questions from the question bank. If a corrected key makes an answer right, its mistake is removed. */
export async function correctMistakes() {
  const today = await questionsToday(listMistakes().map(({ question }) => question.id));
  const before = loadLedger();
  const corrected = Object.values(before).flatMap((mistake) => {
    const row = today.get(mistake.question.id);
    const question = row ? withAnswerOf(mistake.question, questionRowToStored(row)) : mistake.question;
    return isAnswerCorrect(question) ? [] : [[question.id, { ...mistake, question }] as const];
  });
  const ledger: MistakeLedger = Object.fromEntries(corrected);
  if (JSON.stringify(ledger) !== JSON.stringify(before)) writeLedger(ledger);
}

/** Keeps the chosen answer, even if the options are in another order now. */
function withAnswerOf({ answer, options }: StoredQuestion, question: StoredQuestion): StoredQuestion {
  const place = answer === null ? -1 : question.options.indexOf(options[answer] ?? "");
  return { ...question, answer: place === -1 ? answer : place };
}

/** Adds the missed questions of a result, and removes those answered correctly. */
export const recordMistakes = (result: TestResult) => updateLedger(appearancesIn(result));

/** Does the same for results from another computer, except for questions that were asked again since. */
export function recordPulledMistakes(pulled: TestResult[], history: TestResult[]) {
  const arrived = new Set(pulled.map(({ id }) => id));
  updateLedger(lastAppearances(history).filter(({ result }) => arrived.has(result.id)));
}

/** Returns the questions whose latest answer was not correct, by the subject's display name. */
export const buildMistakeBank = (history: TestResult[]) =>
  mistakesBySubject(Object.values(ledgerFrom(history)));

function updateLedger(appearances: Appearance[]) {
  const ledger = stored.mistakeLedger.read();
  if (ledger) writeLedger(withAnswers(ledger, appearances));
  // A new ledger is built from the history, which has these results already.
  else loadLedger();
}

function loadLedger(): MistakeLedger {
  const ledger = stored.mistakeLedger.read();
  if (ledger) return ledger;
  const seed = ledgerFrom(getTestHistory());
  writeLedger(seed);
  return seed;
}

/** Builds a ledger from the history. */
export const ledgerFrom = (history: TestResult[]) => withAnswers({}, lastAppearances(history));

/** Returns each question as answered in the newest result that contains it. */
function lastAppearances(history: TestResult[]) {
  const met = new Set<string>();
  return history.flatMap(appearancesIn).filter(({ question }) => {
    const isNewest = !met.has(question.id);
    met.add(question.id);
    return isNewest;
  });
}

const appearancesIn = (result: TestResult): Appearance[] =>
  flattenResultQuestions(result)
    .filter(({ q }) => q.id)
    .map(({ subName, q }) => ({ subject: subName, question: q, result }));

function withAnswers(before: MistakeLedger, appearances: Appearance[]) {
  const ledger = { ...before };
  for (const { subject, question, result } of appearances) {
    if (isAnswerCorrect(question)) {
      delete ledger[question.id];
      continue;
    }
    ledger[question.id] = {
      subject,
      question: { ...question, locked: false, flagged: false },
      wrongCount: (ledger[question.id]?.wrongCount ?? 0) + 1,
      lastWrongAt: result.timestamp || UNKNOWN_TIME,
    };
  }
  return ledger;
}

/** Saves the newest mistakes that fit. If none fits, the old ledger stays. */
function writeLedger(ledger: MistakeLedger) {
  let kept = latestFirst(ledger).slice(0, LEDGER_LIMIT);
  const write = () =>
    stored.mistakeLedger.write(Object.fromEntries(kept.map((entry) => [entry.question.id, entry])));
  if (writeOrEvict(write)) return;
  while (kept.length > 0 && !write()) kept = kept.slice(0, Math.floor(kept.length * 0.8));
}

export const latestFirst = (ledger: MistakeLedger) =>
  Object.values(ledger).sort((a, b) =>
    a.lastWrongAt < b.lastWrongAt ? 1 : a.lastWrongAt > b.lastWrongAt ? -1 : 0,
  );
