import { stored } from "~/lib/storage/stored.ts";
import { questionsToday } from "../questions-today.ts";
import { flattenResultQuestions, type TestResult } from "../results.ts";
import { isAnswerCorrect, questionRowToStored, type StoredQuestion } from "../stored-question.ts";
import { getTestHistory } from "./history.ts";
import { withRoom } from "./storage-room.ts";

/** A question that was wrong or left blank and has not been answered right since. */
export interface MistakeEntry {
  /** Display name. */
  subject: string;
  question: StoredQuestion;
  wrongCount: number;
  lastWrongAt: string;
}

/** By question id. */
export type MistakeLedger = Record<string, MistakeEntry>;

/** One question as it was answered in one result. */
interface Appearance {
  subject: string;
  question: StoredQuestion;
  result: TestResult;
}

const LEDGER_LIMIT = 600;
const UNKNOWN_TIME = "1970-01-01T00:00:00.000Z";

/** Latest mistake first. */
export const listMistakes = () => latestFirst(loadLedger());

export const mistakeCount = () => Object.keys(loadLedger()).length;

/** What `buildRetrySession` asks for: the questions by subject display name. */
export function mistakesBySubject(mistakes = listMistakes()) {
  const bySubject: Record<string, StoredQuestion[]> = {};
  for (const { subject, question } of mistakes) {
    bySubject[subject] ??= [];
    bySubject[subject].push(question);
  }
  return bySubject;
}

export function dismissMistake(questionId: string) {
  const { [questionId]: _dismissed, ...others } = loadLedger();
  writeLedger(others);
}

export const restoreMistake = (mistake: MistakeEntry) =>
  writeLedger({ ...loadLedger(), [mistake.question.id]: mistake });

/**
 * Takes up what has been corrected in the questions since they were missed. Whose answer was right all along
 * has a mistake less.
 */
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

/** The options may have changed places. */
function withAnswerOf({ answer, options }: StoredQuestion, question: StoredQuestion): StoredQuestion {
  const place = answer === null ? -1 : question.options.indexOf(options[answer] ?? "");
  return { ...question, answer: place === -1 ? answer : place };
}

/** Enters what was missed in a result and strikes out what was answered right. */
export const recordMistakes = (result: TestResult) => enter(appearancesIn(result));

/**
 * The same for results that arrived from another computer. They may be old: a question that was asked
 * again since keeps the standing that the later result gave it.
 */
export function recordPulledMistakes(pulled: TestResult[], history: TestResult[]) {
  const arrived = new Set(pulled.map(({ id }) => id));
  enter(lastAppearances(history).filter(({ result }) => arrived.has(result.id)));
}

/** The questions that were not answered right when they were last asked, by subject display name. */
export const buildMistakeBank = (history: TestResult[]) =>
  mistakesBySubject(Object.values(ledgerFrom(history)));

function enter(appearances: Appearance[]) {
  const ledger = stored.mistakeLedger.read();
  if (ledger) writeLedger(judged(ledger, appearances));
  // The history holds the results already, so a fresh ledger starts with them.
  else loadLedger();
}

function loadLedger(): MistakeLedger {
  const ledger = stored.mistakeLedger.read();
  if (ledger) return ledger;
  const seed = ledgerFrom(getTestHistory());
  writeLedger(seed);
  return seed;
}

/** The ledger that a history makes when there is none yet. */
export const ledgerFrom = (history: TestResult[]) => judged({}, lastAppearances(history));

/** Each question as it stands in the newest result that holds it. */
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

function judged(before: MistakeLedger, appearances: Appearance[]) {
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

/** A full storage keeps the newest mistakes that fit; when none fits, the ledger stays as it was. */
function writeLedger(ledger: MistakeLedger) {
  let kept = latestFirst(ledger).slice(0, LEDGER_LIMIT);
  const write = () =>
    stored.mistakeLedger.write(Object.fromEntries(kept.map((entry) => [entry.question.id, entry])));
  if (withRoom(write)) return;
  while (kept.length > 0 && !write()) kept = kept.slice(0, Math.floor(kept.length * 0.8));
}

export const latestFirst = (ledger: MistakeLedger) =>
  Object.values(ledger).sort((a, b) =>
    a.lastWrongAt < b.lastWrongAt ? 1 : a.lastWrongAt > b.lastWrongAt ? -1 : 0,
  );
