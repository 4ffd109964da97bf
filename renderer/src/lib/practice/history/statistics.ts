import { localDayIso, parseDay } from "#common/calendar-days.ts";
import { britishDate } from "#common/dates-and-numbers.ts";
import { getPlanSubjects } from "../../account/user-stats.ts";
import { accuracyPct, historyItemPct, type SubjectScore, sumOf, type TestResult } from "../results.ts";
import { activeDays, currentStreak, weekUpTo } from "./activity-days.ts";
import { averagedTests, bestScore, countedScores, countsInAverages } from "./counted-results.ts";
import { getTestHistory } from "./history.ts";

/** Functions that summarize a history, which is a list of results, newest first. */

export function computeOverallStats(history: TestResult[]) {
  const sum = sumOf(history.flatMap(countedScores));
  return {
    /** Only answered questions. */
    totalQuestions: sum.answered,
    correctQuestions: sum.correct,
    masteryPct: accuracyPct(sum),
    testsTaken: history.length,
    bestScorePct: bestScore(history) ?? 0,
  };
}

/** Returns totals for each subject, in the order in which the subjects first appear. */
export const computeSubjectPerf = (history: TestResult[]) =>
  Object.entries(countsBySubject(history)).map(([name, counts]) => ({
    name,
    ...counts,
    pct: accuracyPct(counts),
  }));

/** Returns those of the student's subjects that are below 60 percent, weakest first. */
export const getWeakSubjects = (history: TestResult[], subjects = getPlanSubjects()) =>
  computeSubjectPerf(history)
    .filter(({ name, pct }) => pct < 60 && subjects.includes(name))
    .sort((a, b) => a.pct - b.pct)
    .map(({ name, pct }) => ({ name, pct }));

export const getSubjectHistoryStats = () => countsBySubject(getTestHistory());

/** Returns the one of the student's subjects with the lowest average score in the five newest results. */
export function detectWeakness(history: TestResult[], subjects = getPlanSubjects()) {
  const recent = history.filter(countsInAverages).slice(0, 5);
  // Each subject counts like a test of its own, as practice may end at the first question of one.
  const parts = recent.flatMap((result) =>
    result.subjects.map((score) => ({ ...result, subjects: [score] })),
  );
  const scores = averagedTests(parts)
    .flatMap((part) => part.subjects)
    .filter(({ name }) => subjects.includes(name));
  const averages = [...scoresBySubject(scores)].map(([subject, scores]) => ({
    subject,
    avg: scores.reduce((sum, { score = 0 }) => sum + score, 0) / scores.length,
  }));
  const [weakest] = averages.sort((a, b) => a.avg - b.avg);
  return weakest ? { ...weakest, avg: Math.round(weakest.avg), sampleSize: recent.length } : null;
}

/** Returns the tests on each of the last seven days, and the streak. */
export function computeConsistency(history: TestResult[], now = new Date()) {
  const today = localDayIso(now);
  const tested = history.map(({ timestamp }) => timestamp && localDayIso(new Date(timestamp)));
  const days = weekUpTo(today).map((day) => ({
    label: britishDate(parseDay(day), { weekday: "narrow" }),
    count: tested.filter((other) => other === day).length,
  }));
  return { days, streak: currentStreak(activeDays(history), today) };
}

export function sortHistory(history: TestResult[], order: string) {
  if (order === "highest") return history.toSorted((a, b) => historyItemPct(b) - historyItemPct(a));
  if (order === "lowest") return history.toSorted((a, b) => historyItemPct(a) - historyItemPct(b));
  return [...history];
}

export function filterHistoryBySubject(history: TestResult[], text: string) {
  const wanted = text.trim().toLowerCase();
  if (!wanted) return history;
  return history.filter(({ subjects }) => subjects.some(({ name }) => name.toLowerCase().includes(wanted)));
}

const countsBySubject = (history: TestResult[]) =>
  Object.fromEntries(
    [...scoresBySubject(history.flatMap(countedScores))].map(([name, scores]) => [name, sumOf(scores)]),
  );

/** Keeps the order in which the subjects first appear. */
function scoresBySubject(all: SubjectScore[]) {
  const bySubject = new Map<string, SubjectScore[]>();
  for (const score of all) {
    const scores = bySubject.get(score.name);
    if (scores) scores.push(score);
    else bySubject.set(score.name, [score]);
  }
  return bySubject;
}
