import { messageOf } from "#common/failure.ts";
import { subKey } from "#common/slugs.ts";
import { bridge } from "~/lib/bridge.ts";
import { examTime } from "../exam-time.ts";
import { questionsToday } from "../questions-today.ts";
import { type AskedRow, questionRowToStored } from "../stored-question.ts";
import { getActiveTestSession, type TestRun, type TestSession } from "../test-session.ts";
import { type Sitting, sittingOf } from "./sitting.ts";
import { restoreTestCopies } from "./test-copy.ts";

/** Opens the test in progress, or returns the reason why it can't. */
export async function loadActiveRun(): Promise<Sitting | { error: string }> {
  try {
    const sitting = await resumeSitting();
    if (!sitting) return { error: NO_TEST };
    return sitting.subjects.length > 0 ? sitting : { error: NO_QUESTIONS };
  } catch (failure) {
    return { error: `The test could not be loaded: ${messageOf(failure)}` };
  }
}

/**
 * Continues the test in progress, or deals its questions if it hasn't begun. Returns null if there is no test.
 * `subjects` is empty if no questions were found. `readRow` converts questions that are attached in another form.
 */
export async function resumeSitting(deal?: Deal, readRow?: ReadRow) {
  await restoreTestCopies();
  const session = getActiveTestSession();
  if (!session || Object.keys(session.subjects ?? {}).length === 0) return null;
  const run = session.run?.subjects?.length ? session.run : await buildSessionRun(session, deal, readRow);
  return sittingOf(session, run, examTime().getTime());
}

/** Returns up to `count` questions of a subject. The year may be "Random". */
type Deal = (subject: string, year: string, count: number) => Promise<AskedRow[]> | AskedRow[];

type ReadRow = (row: AskedRow) => AskedRow;

const NO_TEST = "There is no test in progress.";
const NO_QUESTIONS = "No questions were found for this test. The subject may not be downloaded yet.";

/** Deals the questions of a test: those attached to the session, and the others from the question bank. */
export async function buildSessionRun(
  session: TestSession,
  deal: Deal = dealSubject,
  readRow: ReadRow = (row) => row,
): Promise<TestRun> {
  const dealt = [];
  // One subject at a time: the question bank shares its thread with the window.
  for (const [name, { year, qs }] of Object.entries(session.subjects)) {
    const id = subKey(name);
    const attached = (await attachedRows(session, id))?.map(readRow);
    const rows = attached ?? (await deal(name, year || "Random", wholeNumber(qs)));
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

/** Parses a number of questions or minutes; 40 if the text is invalid. */
const wholeNumber = (text: string) => Number.parseInt(text, 10) || 40;
