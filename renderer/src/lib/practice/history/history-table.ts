import { dayMonthYear, timeOfDay } from "#common/dates-and-numbers.ts";
import { flattenResultQuestions, historyItemPct, sumOf, type TestResult } from "../results.ts";
import { isAnswerCorrect } from "../stored-question.ts";
import { filterHistoryBySubject } from "./statistics.ts";

export type HistoryColumn = "date" | "questions" | "time" | "score";

export interface HistoryView {
  /** Text that the subject's name must contain. */
  subject: string;
  mode: string;
  sortedBy: HistoryColumn;
  descending: boolean;
}

const ALL_MODES = "all";

export const FIRST_VIEW: HistoryView = {
  ...{ subject: "", mode: ALL_MODES },
  ...{ sortedBy: "date", descending: true },
};

/** Sorts by a column, highest value first. Choosing the same column again reverses the order. */
export const sortedBy = (view: HistoryView, column: HistoryColumn): HistoryView => ({
  ...view,
  sortedBy: column,
  descending: view.sortedBy === column ? !view.descending : true,
});

export function resultsIn({ subject, mode, sortedBy, descending }: HistoryView, history: TestResult[]) {
  const measure = VALUES[sortedBy];
  const direction = descending ? -1 : 1;
  return filterHistoryBySubject(history, subject)
    .filter((result) => mode === ALL_MODES || result.mode === mode)
    .sort((one, other) => direction * (measure(one) - measure(other)));
}

const VALUES: Record<HistoryColumn, (result: TestResult) => number> = {
  date: ({ timestamp }) => Date.parse(timestamp) || 0,
  questions: questionCount,
  time: ({ timeTaken }) => timeTaken || 0,
  score: historyItemPct,
};

/** Counts all questions, also unanswered ones. */
export function questionCount({ subjects }: TestResult) {
  return sumOf(subjects).total;
}

/** Counts the questions that a retry asks: 0 if they are no longer stored. */
export const missedCount = (result: TestResult) =>
  flattenResultQuestions(result).filter(({ q }) => !isAnswerCorrect(q)).length;

export const modeChoices = (history: TestResult[]) => [
  { id: ALL_MODES, label: "All modes" },
  ...[...new Set(history.map(({ mode }) => mode).filter(Boolean))].map((mode) => ({
    id: mode,
    label: modeName(mode),
  })),
];

export const modeName = (mode?: string) => (mode ? mode.charAt(0).toUpperCase() + mode.slice(1) : "—");

/** Formats 125 seconds as "2m 5s", 60 as "1m" and 45 as "45s". */
export function timeInWords(seconds?: number) {
  if (!seconds || seconds < 0) return "—";
  const minutes = Math.floor(Math.round(seconds) / 60);
  const rest = Math.round(seconds) % 60;
  return [minutes > 0 && `${minutes}m`, (rest > 0 || minutes === 0) && `${rest}s`].filter(Boolean).join(" ");
}

/** Formats a time in the computer's language. Returns null if it can't be parsed. */
export function dayAndTime(timestamp: string) {
  const moment = new Date(timestamp);
  if (Number.isNaN(moment.getTime())) return null;
  return {
    day: dayMonthYear(moment),
    time: timeOfDay(moment),
  };
}
