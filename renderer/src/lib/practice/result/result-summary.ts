import { WEBSITE } from "#common/settings.ts";
import {
  accuracyPct,
  countsOf,
  flattenResultQuestions,
  type SubjectScore,
  type TestResult,
} from "../results.ts";
import {
  type AnswerStatus,
  getAnswerStatus,
  isAnswerCorrect,
  type StoredQuestion,
} from "../stored-question.ts";

/** What one result comes to, counted over its questions. */
export interface ResultSummary {
  total: number;
  correct: number;
  wrong: number;
  blank: number;
  flagged: number;
  /** Whole percent. */
  pct: number;
  /** The questions themselves may be on the computer where the test was taken. */
  hasQuestions: boolean;
}

/** A topic that cost marks. */
export interface TopicLoss {
  subject: string;
  /** The subject's name when its questions have no topic. */
  topic: string;
  missed: number;
  total: number;
}

/** A result that came from another computer has no questions; what it says of its subjects then counts. */
export function summaryOf(result: TestResult): ResultSummary {
  const questions = flattenResultQuestions(result).map(({ q }) => q);
  const counts = questions.length > 0 ? [countsOf(questions)] : result.subjects;
  const sum = (field: keyof Omit<SubjectScore, "name">) =>
    counts.reduce((total, subject) => total + (subject[field] ?? 0), 0);
  const marks = { total: sum("total"), correct: sum("correct") };
  const blank = sum("unanswered");
  return {
    ...marks,
    // Other applications leave this count out.
    wrong: marks.total - marks.correct - blank,
    blank,
    flagged: questions.filter(({ flagged }) => flagged).length,
    pct: accuracyPct(marks),
    hasQuestions: questions.length > 0,
  };
}

/** Where the marks went: most missed first, then the greater share of its questions. */
export function topicLosses(result: TestResult) {
  const topics = new Map<string, TopicLoss>();
  for (const { subName: subject, q } of flattenResultQuestions(result)) {
    const topic = q.topic?.trim() || subject;
    const key = JSON.stringify([subject, topic]);
    const { missed, total } = topics.get(key) ?? { missed: 0, total: 0 };
    topics.set(key, { subject, topic, missed: missed + (isAnswerCorrect(q) ? 0 : 1), total: total + 1 });
  }
  return [...topics.values()]
    .filter(({ missed }) => missed > 0)
    .sort((a, b) => b.missed - a.missed || b.missed / b.total - a.missed / a.total);
}

export const lossTitle = ({ topic, subject }: TopicLoss) =>
  topic === subject ? `Other ${subject} questions` : topic;

export const lossDetail = ({ topic, subject, missed, total }: TopicLoss) =>
  `Missed ${missed} of ${total}${topic === subject ? "" : ` · ${subject}`}`;

export type ReviewFilter = "all" | "flagged" | AnswerStatus;

export const REVIEW_FILTERS: { id: ReviewFilter; label: string }[] = [
  { id: "all", label: "All" },
  { id: "wrong", label: "Wrong" },
  { id: "unanswered", label: "Left blank" },
  { id: "flagged", label: "Flagged" },
  { id: "correct", label: "Correct" },
];

export function passesFilter(filter: ReviewFilter, question: StoredQuestion) {
  if (filter === "all") return true;
  return filter === "flagged" ? question.flagged === true : getAnswerStatus(question) === filter;
}

/** What a student comes to see: the wrong answers, else the blank ones, else everything. */
export const firstFilterFor = ({ wrong, blank }: ResultSummary): ReviewFilter =>
  wrong > 0 ? "wrong" : blank > 0 ? "unanswered" : "all";

/** What four subjects come to as UTME is marked. */
export const jambEstimate = (result: TestResult) => (result.subjects.length === 4 ? utmeMarks(result) : null);

/** Each subject out of 100; null for a drill of old mistakes and for other examinations, which say nothing of UTME. */
export function utmeMarks({ subjects, missedOnly, examBody = "" }: TestResult) {
  if (missedOnly || /waec|neco/i.test(examBody)) return null;
  const marks = subjects.map(({ score = 0 }) => Math.min(100, Math.max(0, Math.round(score))));
  return marks.reduce((sum, mark) => sum + mark, 0);
}

/** The result as a student passes it on. */
export const resultText = (
  { subjects }: TestResult,
  { pct, correct, total }: ResultSummary,
  title = "My Vazuzevu result",
  ...last: string[]
) =>
  [
    title,
    "",
    `Score: ${pct}% (${correct}/${total})`,
    ...subjects.map(({ name, score = 0 }) => `• ${name}: ${score}%`),
    "",
    ...last,
    WEBSITE,
  ].join("\n");
