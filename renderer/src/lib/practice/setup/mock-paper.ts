import { counted } from "~/lib/words/counted.ts";
import type { SubjectChoice, TestSession } from "../test-session.ts";

interface MockShape {
  id: string;
  label: string;
  /** The exact number for an exam, the maximum for the student's own paper. */
  subjectCount: number;
  /** Questions in each subject. */
  perSubject: number;
  /** Replaces `perSubject` for English. */
  englishCount?: number;
  /** 0 means one minute a question. */
  minutes: number;
  note: string;
}

export const MOCK_SHAPES = [
  {
    id: "jamb",
    label: "JAMB / UTME",
    subjectCount: 4,
    perSubject: 40,
    englishCount: 60,
    minutes: 120,
    note: "Four subjects, English compulsory at 60 questions. 180 in two hours.",
  },
  {
    id: "waec",
    label: "WAEC",
    subjectCount: 4,
    perSubject: 50,
    minutes: 105,
    note: "Objective paper, 50 questions a subject.",
  },
  {
    id: "neco",
    label: "NECO",
    subjectCount: 4,
    perSubject: 60,
    minutes: 120,
    note: "Objective paper, 60 questions a subject.",
  },
  {
    id: "custom",
    label: "Your own paper",
    subjectCount: 12,
    perSubject: 20,
    minutes: 0,
    note: "Any subjects, any number of questions. One minute a question unless you set the clock.",
  },
] as const satisfies MockShape[];

export const MOCK_LENGTHS = [
  { id: "full", label: "Full paper", scale: 1 },
  { id: "half", label: "Half length", scale: 0.5 },
  { id: "quick", label: "Quarter", scale: 0.25 },
] as const;

type ShapeId = (typeof MOCK_SHAPES)[number]["id"];
type LengthId = (typeof MOCK_LENGTHS)[number]["id"];

/** A mock exam that the student is setting up. The functions below never change it, but return a new one. */
export interface MockPaper {
  shape: ShapeId;
  length: LengthId;
  /** In the order in which they were chosen. */
  subjects: string[];
  /** Numbers of questions that the student has changed, keyed by subject. */
  questions: Record<string, number>;
  /** Time that the student has set for their own paper, or null. */
  minutes: number | null;
}

export const newMockPaper = (installed: string[]): MockPaper => ({
  shape: "jamb",
  length: "full",
  subjects: installed.filter(isEnglish).slice(0, 1),
  questions: {},
  minutes: null,
});

export const shapeOf = ({ shape }: Pick<MockPaper, "shape">): MockShape =>
  MOCK_SHAPES.find(({ id }) => id === shape) ?? MOCK_SHAPES[0];

export const isOwn = ({ shape }: Pick<MockPaper, "shape">) => shape === "custom";
/** Matches "Use of English", but not "Literature in English". */
export const isEnglish = (subject: string) => /^(?!.*literature).*english/i.test(subject);

export const withShape = (paper: MockPaper, shape: ShapeId): MockPaper => ({
  ...paper,
  shape,
  subjects: paper.subjects.slice(0, shapeOf({ shape }).subjectCount),
  questions: {},
  minutes: null,
});

export const withLength = (paper: MockPaper, length: LengthId): MockPaper => ({
  ...paper,
  length,
  questions: {},
});

/** Selects or removes a subject. If the exam doesn't allow it, returns the reason as `refusal`. */
export function withSubjectPressed(paper: MockPaper, subject: string): MockPaper | { refusal: string } {
  const { subjects } = paper;
  const { label, subjectCount } = shapeOf(paper);
  if (subjects.includes(subject)) {
    if (paper.shape === "jamb" && isEnglish(subject)) return { refusal: ENGLISH_FIRST };
    return { ...paper, subjects: subjects.filter((chosen) => chosen !== subject) };
  }
  if (subjects.length >= subjectCount) {
    return { refusal: `${label} is ${subjectCount} subjects. Remove one first.` };
  }
  return { ...paper, subjects: [...subjects, subject] };
}

export function withMoreQuestions(paper: MockPaper, subject: string, more: number): MockPaper {
  const count = within(5, questionsOf(paper, subject) + more, 100);
  return { ...paper, questions: { ...paper.questions, [subject]: count } };
}

export const withMoreMinutes = (paper: MockPaper, more: number): MockPaper => ({
  ...paper,
  minutes: within(10, planOf(paper).minutes + more, 300),
});

/** Returns the questions and minutes of the paper. The minutes of a subject are only shown, not enforced. */
export function planOf(paper: MockPaper) {
  const counts = paper.subjects.map((subject) => ({ subject, questions: questionsOf(paper, subject) }));
  const total = counts.reduce((sum, { questions }) => sum + questions, 0);
  const minutes = isOwn(paper)
    ? (paper.minutes ?? within(10, total, 300))
    : scaled(shapeOf(paper).minutes, paper);
  const rows = counts.map((row) => ({
    ...row,
    minutes: Math.max(1, Math.round((minutes * row.questions) / total)),
  }));
  return { rows, total, minutes };
}

/** Returns what the student still has to choose, or null if the paper is complete. */
export function missingIn(paper: MockPaper) {
  const { subjects, shape } = paper;
  if (isOwn(paper)) return subjects.length > 0 ? null : "Choose at least one subject.";
  if (shape === "jamb" && !subjects.some(isEnglish)) return ENGLISH_FIRST;
  const missing = shapeOf(paper).subjectCount - subjects.length;
  return missing > 0 ? `Choose ${counted(missing, "more subject")}.` : null;
}

export const choicesOf = (paper: MockPaper): Record<string, SubjectChoice> =>
  Object.fromEntries(
    planOf(paper).rows.map(({ subject, questions, minutes }) => [
      subject,
      { year: "Random", qs: String(questions), time: String(minutes) },
    ]),
  );

export const sessionOf = (paper: MockPaper, now: Date): TestSession => ({
  mode: "exam",
  examBody: shapeOf(paper).label,
  ...(paper.shape === "jamb" && { cbt: "jamb" }),
  durationMinutes: planOf(paper).minutes,
  instantCorrections: false,
  subjects: choicesOf(paper),
  startedAt: now.toISOString(),
});

const ENGLISH_FIRST = "English is compulsory for JAMB.";

function questionsOf(paper: MockPaper, subject: string) {
  const { perSubject, englishCount = perSubject } = shapeOf(paper);
  return paper.questions[subject] ?? scaled(isEnglish(subject) ? englishCount : perSubject, paper);
}

function scaled(amount: number, paper: MockPaper) {
  const { scale } = MOCK_LENGTHS.find(({ id }) => id === paper.length) ?? MOCK_LENGTHS[0];
  return Math.max(5, Math.round(amount * (isOwn(paper) ? 1 : scale)));
}

const within = (least: number, value: number, most: number) => Math.min(Math.max(value, least), most);
