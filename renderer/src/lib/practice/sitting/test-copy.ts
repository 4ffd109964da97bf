import type { TestCopy } from "#common/records.ts";
import { bridge } from "~/lib/bridge.ts";
import { events } from "~/lib/events.ts";
import { stored } from "~/lib/storage/stored.ts";
import { getTestHistory } from "../history/history.ts";
import type { TestResult } from "../results.ts";
import {
  clearActiveTestSession,
  getActiveTestSession,
  keepActiveTestSession,
  type TestProgress,
  type TestRun,
  type TestSession,
  withoutAttachedQuestions,
} from "../test-session.ts";
import { runOf, type Sitting } from "./sitting.ts";
import { keepResult, resultOf } from "./submission.ts";

/*
 * The main process keeps the running test beside local storage, which may reach the disk too late for a
 * power cut. The questions go there once; what changes with every answer follows in short notes.
 */

interface Note {
  position: TestProgress;
  remainingSeconds: number;
  endsAt: number | null;
  /** By subject key, in the order of the questions. */
  marks: Record<string, [answer: number | null, locked: boolean, flagged: boolean][]>;
  /** Once the test has been handed in. */
  submittedAt?: string;
}

type DealtSession = TestSession & { run: TestRun };

export const beginCopy = (sitting: Sitting) =>
  tell((copies) => {
    const session: TestSession = {
      ...withoutAttachedQuestions(sitting.session),
      run: runOf(sitting),
      progressState: sitting.position,
    };
    return copies.begin(JSON.stringify(session));
  });

export const noteProgress = (sitting: Sitting, submittedAt?: string) =>
  tell((copies) => copies.note(JSON.stringify(noteOf(sitting, submittedAt))));

/** For whoever clears everything that the application keeps on this computer. */
export const forgetTestCopies = () => tell((copies) => copies.forget());

let takingUp: Promise<void> | undefined;

/** Brings back, once a page load, what a power cut has kept from local storage. */
export function takeUpTestCopies() {
  takingUp ??= tell(async (copies) => {
    const left = (await copies.leftBehind()).flatMap(readable);
    const changes = left.map((copy) => takeUp(copy, left));
    if (changes.includes(true)) events.historyUpdated.send();
  });
  return takingUp;
}

/**
 * Answers whether anything was missing. The order of the copies tells what came first, not their times:
 * old computers begin each day with a clock that is years behind.
 */
function takeUp(copy: LeftTest, left: LeftTest[]) {
  const later = left.slice(left.indexOf(copy) + 1);
  if (copy.result) {
    if (isRecorded(copy)) {
      if (isActive(copy)) clearActiveTestSession();
      return false;
    }
    // With a later test in the storage, this one was there too, and made way when there was no more room.
    return !later.some((test) => isActive(test) || isRecorded(test)) && keepResult(copy.result);
  }
  // Only the latest can still be running, and a test without a copy has been started since then.
  if (later.length > 0 || (getActiveTestSession() && !left.some(isActive))) return false;
  keepActiveTestSession(copy.session);
  return true;
}

const isActive = ({ session }: LeftTest) => getActiveTestSession()?.startedAt === session.startedAt;

/** Fifty newer tests from other computers may have taken its place in the history; the latest result is kept apart. */
const isRecorded = ({ result }: LeftTest) =>
  result !== null &&
  [stored.lastTestResult.read(), ...getTestHistory()].some((kept) => kept?.id === result.id);

interface LeftTest {
  session: DealtSession;
  /** Of a test that was handed in. */
  result: TestResult | null;
}

/** A copy that the power cut has damaged brings nothing back. */
function readable(copy: TestCopy): LeftTest[] {
  try {
    const { submittedAt, ...session } = sessionFrom(copy);
    const result = submittedAt ? resultOf({ session, ...session.run }, new Date(submittedAt)) : null;
    return [{ session, result }];
  } catch {
    return [];
  }
}

function sessionFrom({ session: text, progress }: TestCopy): DealtSession & Pick<Note, "submittedAt"> {
  const session: DealtSession = JSON.parse(text);
  if (progress === null) return session;
  const { position, marks, submittedAt, ...time }: Note = JSON.parse(progress);
  const questions = Object.entries(session.run.questions).map(([subject, dealt]) => [
    subject,
    dealt.map((question, at) => {
      const [answer, locked, flagged] = marks[subject]?.[at] ?? [null, false, false];
      return { ...question, answer, locked, flagged };
    }),
  ]);
  const run = { ...session.run, ...time, questions: Object.fromEntries(questions) };
  return { ...session, run, progressState: position, submittedAt };
}

const noteOf = ({ position, remainingSeconds, endsAt, questions }: Sitting, submittedAt?: string): Note => ({
  position,
  remainingSeconds,
  endsAt,
  marks: Object.fromEntries(
    Object.entries(questions).map(([subject, asked]) => [
      subject,
      asked.map(({ answer, locked, flagged = false }) => [answer, locked, flagged]),
    ]),
  ),
  submittedAt,
});

/** The test goes on without its copy, as it does in a page outside the application. */
async function tell(run: (copies: NonNullable<ReturnType<typeof bridge>>["runningTest"]) => Promise<void>) {
  const copies = bridge()?.runningTest;
  try {
    if (copies) await run(copies);
  } catch {}
}
