import { subKey } from "#common/slugs.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { requireBridge } from "../bridge.ts";
import { learningLive } from "../flags.ts";
import { getPrepScore, type PrepScore, type SubjectPrep } from "../learn-engine/prep-score.ts";
import { getTestHistory } from "../practice/history/history.ts";
import { mistakeCount } from "../practice/history/mistake-ledger.ts";
import { computeSubjectPerf } from "../practice/history/statistics.ts";
import { activeSessionProgress } from "../practice/test-session.ts";
import { computeStreak, getTodaysTasks } from "./dashboard-stats.ts";
import { getExamAhead } from "./exam-countdown.ts";

export interface HomeData {
  context: HomeContext;
  prep: PrepScore | null;
  /** Installed subjects, in the student's order. */
  subjects: string[];
}

/** What the next step and the summary are decided from. */
export interface HomeContext {
  exam: { name: string; daysLeft: number; isSuggestion: boolean };
  coverage: number | null;
  streak: number;
  activeTest: { answered: number; total: number; flagged: number } | null;
  hasSubjects: boolean;
  /** How the student does in each subject that they have been tested in. */
  subjects: { name: string; total: number; pct: number }[];
  weakestTopic: { subject: string; topic: string } | null;
  /** The subject with the most flashcards due. */
  dueCards: { subject: string; count: number } | null;
  pendingTasks: { title: string; subject: string | null }[];
  mistakes: number;
}

/** From local storage alone, so that home can be drawn at once. */
export function readHomeData(now = new Date()): HomeData {
  const subjects = getInstalledSubjectNames();
  const history = getTestHistory();
  const { name, daysLeft, isSuggestion } = getExamAhead(now);
  return {
    subjects,
    prep: null,
    context: {
      exam: { name, daysLeft, isSuggestion },
      coverage: null,
      streak: computeStreak(history, now),
      activeTest: activeSessionProgress(),
      hasSubjects: subjects.length > 0,
      subjects: computeSubjectPerf(history),
      weakestTopic: null,
      dueCards: null,
      pendingTasks: getTodaysTasks(now).filter(({ completed }) => !completed),
      mistakes: mistakeCount(),
    },
  };
}

/** Adds what the question bank knows: readiness, coverage and the flashcards that are due. */
export async function completeHomeData(data: HomeData): Promise<HomeData> {
  const { subjects, context } = data;
  const [prep, dueCards, hasNone] = await Promise.all([
    getPrepScore(subjects),
    mostDueCards(subjects),
    isBankEmpty(),
  ]);
  const { coverage, weakest } = prep;
  return {
    ...data,
    prep,
    context: {
      ...context,
      coverage: prep.empty ? null : coverage,
      weakestTopic: weakest && { subject: weakest.subject, topic: weakest.topic },
      dueCards,
      hasSubjects: context.hasSubjects && !hasNone,
    },
  };
}

/** The sentences under the greeting; empty when there is nothing to tell. */
export function homeSummary({ exam, coverage, streak }: HomeContext) {
  const when =
    exam.daysLeft === 0 ? "is today" : exam.daysLeft === 1 ? "is tomorrow" : `in ${exam.daysLeft} days`;
  return [
    !exam.isSuggestion && `${exam.name} ${when}.`,
    coverage !== null && coverage > 0 && `${Math.round(coverage)}% of your syllabus covered.`,
    streak >= 2 && `${streak}-day streak.`,
  ]
    .filter(Boolean)
    .join(" ");
}

/** Guessing alone is worth a few per cent, so a subject has no readiness before the first answer of all. */
export const standingIn = (subject: string, prep: PrepScore | null) =>
  prep?.empty ? undefined : prep?.bySubject.find((entry) => entry.subject === subject);

/** The subject that is clearly behind the others. */
export function subjectInNeed(prep: PrepScore | null) {
  if (!prep || prep.empty || prep.bySubject.length < 2) return null;
  const ranked = prep.bySubject.toSorted((one, other) => one.pct - other.pct);
  const [lowest, highest] = [ranked[0] as SubjectPrep, ranked.at(-1) as SubjectPrep];
  return highest.pct - lowest.pct >= 10 ? lowest.subject : null;
}

/** Cards are counted only while there is a page to review them on. */
async function mostDueCards(subjects: string[]) {
  if (!learningLive()) return null;
  const counts = await Promise.all(
    subjects.map(async (subject) => ({ subject, count: await dueCardsOf(subject) })),
  );
  const [most] = counts.filter(({ count }) => count > 0).sort((one, other) => other.count - one.count);
  return most ?? null;
}

/** As on a student's second computer: the account knows their subjects, which are still to be downloaded. */
async function isBankEmpty() {
  try {
    return (await requireBridge().query.listInstalledSubjects()).length === 0;
  } catch {
    return false;
  }
}

async function dueCardsOf(subject: string) {
  try {
    return await requireBridge().query.countDueFlashcards(subKey(subject));
  } catch {
    return 0;
  }
}
