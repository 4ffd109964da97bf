import { localDayIso, parseDay } from "#common/calendar-days.ts";
import { britishDate } from "#common/dates-and-numbers.ts";
import { accuracyPct, historyItemPct, type SubjectScore, sumOf, type TestResult } from "../results.ts";
import { weekUpTo } from "./activity-days.ts";
import { countedResults, finishedTests } from "./counted-results.ts";
import { getTestHistory } from "./history.ts";

/** Functions that summarize a history, which is a list of results, newest first. */

export function computeOverallStats(history: TestResult[]) {
  const sum = sumOf(countedResults(history).flatMap(({ subjects }) => subjects));
  return {
    totalQuestions: sum.total,
    correctQuestions: sum.correct,
    masteryPct: accuracyPct(sum),
    testsTaken: history.length,
    bestScorePct: Math.max(0, ...history.map(historyItemPct)),
  };
}

/** Returns totals for each subject, in the order in which the subjects first appear. */
export const computeSubjectPerf = (history: TestResult[]) =>
  Object.entries(countsBySubject(history)).map(([name, counts]) => ({
    name,
    ...counts,
    pct: accuracyPct(counts),
  }));

/** Returns the subjects below 60 percent, weakest first. */
export const getWeakSubjects = (history: TestResult[]) =>
  computeSubjectPerf(history)
    .filter(({ pct }) => pct < 60)
    .sort((a, b) => a.pct - b.pct)
    .map(({ name, pct }) => ({ name, pct }));

export const getSubjectHistoryStats = () => countsBySubject(getTestHistory());

/** Returns the subject with the lowest average score in the five newest results. */
export function detectWeakness(history: TestResult[]) {
  const recent = finishedTests(history).slice(0, 5);
  const averages = [...scoresBySubject(recent)].map(([subject, scores]) => ({
    subject,
    avg: scores.reduce((sum, { score = 0 }) => sum + score, 0) / scores.length,
  }));
  const [weakest] = averages.sort((a, b) => a.avg - b.avg);
  return weakest ? { ...weakest, avg: Math.round(weakest.avg), sampleSize: recent.length } : null;
}

/** Returns the tests on each of the last seven days, and the number of days in a row with a test up to today. */
export function computeConsistency(history: TestResult[], now = new Date()) {
  const tested = history.map(({ timestamp }) => timestamp && localDayIso(new Date(timestamp)));
  const days = weekUpTo(localDayIso(now)).map((day) => ({
    label: britishDate(parseDay(day), { weekday: "narrow" }),
    count: tested.filter((other) => other === day).length,
  }));
  const lastGap = days.findLastIndex(({ count }) => count === 0);
  return { days, streak: days.length - 1 - lastGap };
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
    [...scoresBySubject(countedResults(history))].map(([name, scores]) => [name, sumOf(scores)]),
  );

/** Keeps the order in which the subjects first appear. */
function scoresBySubject(history: TestResult[]) {
  const bySubject = new Map<string, SubjectScore[]>();
  for (const score of history.flatMap(({ subjects }) => subjects)) {
    const scores = bySubject.get(score.name);
    if (scores) scores.push(score);
    else bySubject.set(score.name, [score]);
  }
  return bySubject;
}
