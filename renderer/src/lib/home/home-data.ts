import { getInstalledSubjectNames, type UserStats } from "../account/user-stats.ts";
import { requireBridge } from "../bridge.ts";
import { learningLive } from "../flags.ts";
import { mostDueCards } from "../flashcards/due-cards.ts";
import { type StudyTask, tasksDueToday } from "../plan/study-tasks.ts";
import { ledgerFrom, type MistakeLedger } from "../practice/history/mistake-ledger.ts";
import { computeSubjectPerf } from "../practice/history/statistics.ts";
import type { TestResult } from "../practice/results.ts";
import type { SessionProgress } from "../practice/test-session.ts";
import { getPrepScore, type PrepScore, type SubjectPrep } from "../readiness/prep-score.ts";
import { computeStreak } from "./dashboard-stats.ts";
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
  activeTest: SessionProgress | null;
  hasSubjects: boolean;
  /** How the student does in each subject that they have been tested in. */
  subjects: { name: string; total: number; pct: number }[];
  weakestTopic: { subject: string; topic: string } | null;
  /** The subject with the most flashcards due. */
  dueCards: { subject: string; count: number } | null;
  pendingTasks: { title: string; subject: string | null }[];
  mistakes: number;
}

/** What this computer knows without asking the question bank. */
export interface HomeRecords {
  stats: UserStats;
  history: TestResult[];
  tasks: StudyTask[];
  mistakes: MistakeLedger | null;
  activeTest: SessionProgress | null;
}

/** Home can be drawn from the records alone, at once; what the question bank answers completes it. */
export function homeDataOf(records: HomeRecords, now: Date, answer?: BankAnswer): HomeData {
  const { stats, history, tasks, mistakes, activeTest } = records;
  const subjects = getInstalledSubjectNames(stats);
  const { name, daysLeft, isSuggestion } = getExamAhead(now, stats);
  const { prep = null, dueCards = null, isBankEmpty = false } = answer ?? {};
  return {
    subjects,
    prep,
    context: {
      exam: { name, daysLeft, isSuggestion },
      coverage: prep?.empty ? null : (prep?.coverage ?? null),
      streak: computeStreak(history, now),
      activeTest,
      hasSubjects: subjects.length > 0 && !isBankEmpty,
      subjects: computeSubjectPerf(history),
      weakestTopic: prep?.weakest ?? null,
      dueCards,
      pendingTasks: tasksDueToday(tasks, now).filter(({ completed }) => !completed),
      mistakes: Object.keys(mistakes ?? ledgerFrom(history)).length,
    },
  };
}

interface BankAnswer {
  prep: PrepScore;
  dueCards: HomeContext["dueCards"];
  /** As on a student's second computer: the account knows their subjects, which are still to be downloaded. */
  isBankEmpty: boolean;
}

/** Readiness, coverage and the flashcards that are due. Never fails. */
export async function askBank(subjects: string[]): Promise<BankAnswer> {
  const [prep, dueCards, isBankEmpty] = await Promise.all([
    getPrepScore(subjects),
    // Cards are counted only while there is a page to review them on.
    learningLive() ? mostDueCards(subjects) : null,
    hasNoSubjects(),
  ]);
  return { prep, dueCards, isBankEmpty };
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

/** Guessing alone is worth a few per cent, so a subject has no readiness before its first answer. */
export function standingIn(subject: string, { prep, context }: HomeData) {
  if (!prep || prep.empty) return undefined;
  const isTested = context.subjects.some(({ name, total }) => name === subject && total > 0);
  return prep.bySubject.find((entry) => entry.subject === subject && (entry.isStarted || isTested));
}

/** The subject that is clearly behind the others. */
export function subjectInNeed(prep: PrepScore | null) {
  if (!prep || prep.empty || prep.bySubject.length < 2) return null;
  const ranked = prep.bySubject.toSorted((one, other) => one.pct - other.pct);
  const [lowest, highest] = [ranked[0] as SubjectPrep, ranked.at(-1) as SubjectPrep];
  return highest.pct - lowest.pct >= 10 ? lowest.subject : null;
}

async function hasNoSubjects() {
  try {
    return (await requireBridge().query.listInstalledSubjects()).length === 0;
  } catch {
    return false;
  }
}
