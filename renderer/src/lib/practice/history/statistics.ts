import { localDayIso } from "#common/calendar-days.ts";
import { accuracyPct, historyItemPct, type SubjectScore, sumOf, type TestResult } from "../results.ts";
import { weekUpTo } from "./activity-days.ts";
import { getTestHistory } from "./history.ts";

/** What a history says about the student. A history is a list of results, newest first. */

export function computeOverallStats(history: TestResult[]) {
  const sum = sumOf(history.flatMap(({ subjects }) => subjects));
  return {
    totalQuestions: sum.total,
    correctQuestions: sum.correct,
    masteryPct: accuracyPct(sum),
    testsTaken: history.length,
    bestScorePct: Math.max(0, ...history.map(historyItemPct)),
  };
}

/** In the order in which the subjects are first met. */
export const computeSubjectPerf = (history: TestResult[]) =>
  Object.entries(countsBySubject(history)).map(([name, counts]) => ({
    name,
    ...counts,
    pct: accuracyPct(counts),
  }));

/** The subjects below 60 percent, weakest first. */
export const getWeakSubjects = (history: TestResult[]) =>
  computeSubjectPerf(history)
    .filter(({ pct }) => pct < 60)
    .sort((a, b) => a.pct - b.pct)
    .map(({ name, pct }) => ({ name, pct }));

export const getSubjectHistoryStats = () => countsBySubject(getTestHistory());

/** The subject with the lowest average score in the five newest results. */
export function detectWeakness(history: TestResult[]) {
  const recent = history.slice(0, 5);
  const averages = [...scoresBySubject(recent)].map(([subject, scores]) => ({
    subject,
    avg: scores.reduce((sum, { score = 0 }) => sum + score, 0) / scores.length,
  }));
  const [weakest] = averages.sort((a, b) => a.avg - b.avg);
  return weakest ? { ...weakest, avg: Math.round(weakest.avg), sampleSize: recent.length } : null;
}

/** The last seven days up to today, and the days in a row with a test that end today. */
export function computeConsistency(history: TestResult[], now = new Date()) {
  const tested = history.map(({ timestamp }) => timestamp && localDayIso(new Date(timestamp)));
  const days = weekUpTo(localDayIso(now)).map(({ day, letter }) => ({
    label: letter,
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
  Object.fromEntries([...scoresBySubject(history)].map(([name, scores]) => [name, sumOf(scores)]));

/** In the order in which the subjects are first met. */
function scoresBySubject(history: TestResult[]) {
  const bySubject = new Map<string, SubjectScore[]>();
  for (const score of history.flatMap(({ subjects }) => subjects)) {
    const scores = bySubject.get(score.name);
    if (scores) scores.push(score);
    else bySubject.set(score.name, [score]);
  }
  return bySubject;
}
