import { messageOf } from "#common/failure.ts";
import { subKey } from "#common/slugs.ts";
import { bridge } from "~/lib/bridge.ts";
import { questionsToday } from "../questions-today.ts";
import { type AskedRow, questionRowToStored } from "../stored-question.ts";
import { getActiveTestSession, type TestRun, type TestSession } from "../test-session.ts";
import { type Sitting, sittingOf } from "./sitting.ts";
import { takeUpTestCopies } from "./test-copy.ts";

/** The test in progress, or why there is none. */
export async function loadActiveRun(): Promise<Sitting | { error: string }> {
  try {
    const sitting = await takeUpSitting();
    if (!sitting) return { error: NO_TEST };
    return sitting.subjects.length > 0 ? sitting : { error: NO_QUESTIONS };
  } catch (failure) {
    return { error: `The test could not be loaded: ${messageOf(failure)}` };
  }
}

/**
 * The test in progress, where the student left it; dealt now when it has not begun. It has no subjects when nothing
 * was found to ask.
 */
export async function takeUpSitting(deal?: Deal) {
  await takeUpTestCopies();
  const session = getActiveTestSession();
  if (!session || Object.keys(session.subjects ?? {}).length === 0) return null;
  const run = session.run?.subjects?.length ? session.run : await buildSessionRun(session, deal);
  return sittingOf(session, run, Date.now());
}

/** Takes so many questions of a subject out of the question bank; the year may be "Random". */
type Deal = (subject: string, year: string, count: number) => Promise<AskedRow[]> | AskedRow[];

const NO_TEST = "There is no test in progress.";
const NO_QUESTIONS = "No questions were found for this test. The subject may not be downloaded yet.";

/** Deals the questions of a test: those attached in advance, the others out of the question bank. */
export async function buildSessionRun(session: TestSession, deal: Deal = dealSubject): Promise<TestRun> {
  const dealt = [];
  // One subject after the other: the question bank answers on the thread that also keeps the window alive.
  for (const [name, { year, qs }] of Object.entries(session.subjects)) {
    const id = subKey(name);
    const rows = (await attachedRows(session, id)) ?? (await deal(name, year || "Random", wholeNumber(qs)));
    dealt.push({ id, name, questions: rows.map(questionRowToStored) });
  }
  const { durationMinutes = 0 } = session;
  const minutes = Object.values(session.subjects).reduce((sum, { time }) => sum + wholeNumber(time), 0);
  const durationSeconds = 60 * (durationMinutes > 0 ? durationMinutes : minutes);
  return {
    subjects: dealt
      .filter(({ questions }) => questions.length > 0)
      .map(({ id, name, questions }) => ({ id, name, count: questions.length })),
    questions: Object.fromEntries(dealt.map(({ id, questions }) => [id, questions])),
    durationSeconds,
    remainingSeconds: durationSeconds,
  };
}

async function attachedRows({ preloadedQuestions, missedOnly }: TestSession, subject: string) {
  const rows = preloadedQuestions?.[subject];
  if (!rows || !missedOnly) return rows;
  const today = await questionsToday(rows.map(({ id }) => id));
  return rows.map((row) => today.get(row.id) ?? row);
}

const dealSubject: Deal = async (...asked) => (await bridge()?.query?.getPracticeQuestions(...asked)) ?? [];

/** Of questions or minutes; 40 when the text says nothing usable. */
const wholeNumber = (text: string) => Number.parseInt(text, 10) || 40;
