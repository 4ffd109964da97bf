import { stored } from "../storage/stored.ts";
import { inPlaceOfOldest } from "./history/history.ts";
import { withRoom } from "./history/storage-room.ts";
import { type AskedRow, isAnswered, type StoredQuestion } from "./stored-question.ts";

/** The one test in progress: what was asked for, and once it is dealt, its questions and answers. */
export interface TestSession {
  mode: string;
  examBody?: string;
  /** Answer and explanation are shown as soon as a question is answered. */
  instantCorrections: boolean;
  /** By display name, in the order of the test. */
  subjects: Record<string, SubjectChoice>;
  /** By subject key. A subject with an entry here is not dealt from the question bank. */
  preloadedQuestions?: Record<string, AskedRow[]>;
  startedAt: string;
  /** Above 0 it replaces the sum of the subjects' minutes. */
  durationMinutes?: number;
  untimed?: boolean;
  /** "jamb" gives the look of the examination hall. */
  cbt?: string;
  source?: PaperSource;
  /** Made of questions that were missed before, so that its score tells nothing of an examination. */
  missedOnly?: boolean;
  run?: TestRun;
  progressState?: TestProgress;
}

/** Decimal texts; the year may also be "Random" or "AI". */
export interface SubjectChoice {
  year: string;
  qs: string;
  /** Minutes. */
  time: string;
}

export interface TestRun {
  subjects: RunSubject[];
  /** By subject key, in the order in which they are asked. */
  questions: Record<string, StoredQuestion[]>;
  durationSeconds: number;
  remainingSeconds: number;
  /** The fixed deadline of an examination hall, in epoch milliseconds. */
  endsAt?: number | null;
}

export interface RunSubject {
  /** The subject key. */
  id: string;
  name: string;
  count: number;
}

export interface TestProgress {
  subIdx: number;
  qIdx: number;
}

/** The paper that a sitting comes from. */
export interface PaperSource {
  kind: "paper";
  /** In lower case. */
  examBody: string;
  year: string;
  paper: number;
  title: string;
  collectionId: string | null;
  code: string | null;
  revision: number | null;
  mode: "exam" | "prep";
  /** Repeats the order of a preparation sitting. */
  seed?: number;
}

/** The test in progress while the storage has no room for it: so it can be left and taken up again all the same. */
let unstored: TestSession | null = null;

export const getActiveTestSession = () => unstored ?? stored.activeTest.read();

/** Replaces the test in progress. Fails when the storage is full, so that no test opens without its session. */
export function saveActiveTestSession(session: TestSession) {
  if (!store(session)) {
    throw new Error("The test could not be started: the storage Vazuzevu uses here is full.");
  }
}

/** The same for a test that has begun, which goes on in any case. False when the storage refused it. */
export function keepActiveTestSession(session: TestSession) {
  const isStored = store(session);
  if (!isStored) unstored = session;
  return isStored;
}

export function clearActiveTestSession() {
  unstored = null;
  stored.activeTest.remove();
}

function store(session: TestSession) {
  const write = () => stored.activeTest.write(session);
  const isStored = withRoom(write) || inPlaceOfLastResult(write) || inPlaceOfOldest(write);
  if (isStored) unstored = null;
  return isStored;
}

/** It stands in the history as well, so this is the room that a finished test leaves to the next one. */
function inPlaceOfLastResult(write: () => boolean) {
  stored.lastTestResult.remove();
  return write();
}

/** False when the storage refused the run, or when the session has gone. */
export function saveSessionRun(run: TestRun, progress: TestProgress) {
  const session = getActiveTestSession();
  if (!session) return false;
  return keepActiveTestSession({ ...withoutAttachedQuestions(session), run, progressState: progress });
}

/** Once a test is dealt, its questions stand in its run. */
export const withoutAttachedQuestions = (session: TestSession): TestSession => ({
  ...session,
  preloadedQuestions: undefined,
});

/** The deadline of an examination hall has passed while nobody sat there. */
export const isOverdue = (session: TestSession | null, now: Date) =>
  Boolean(session?.run?.endsAt && session.run.endsAt <= now.getTime());

/** Of a test that has been dealt. One whose time `isOver` can't be gone on with: it is handed in as it opens. */
export function activeSessionProgress(
  session = getActiveTestSession(),
  isOver = isOverdue(session, new Date()),
) {
  const run = session?.run;
  return run ? { ...countAnswers(run.questions), isOver } : null;
}

export type SessionProgress = NonNullable<ReturnType<typeof activeSessionProgress>>;

export function countAnswers(questionsBySubject: Record<string, StoredQuestion[]>) {
  const questions = Object.values(questionsBySubject).flat();
  return {
    answered: questions.filter(isAnswered).length,
    total: questions.length,
    flagged: questions.filter(({ flagged }) => flagged).length,
  };
}
