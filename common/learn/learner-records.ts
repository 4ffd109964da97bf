import type { LessonAnswer } from "./questions.ts";

/* What the learn area knows about a student: every graded answer, and where each lesson stands. */

/** One graded answer. */
export interface LearnerEvent {
  id: string;
  kind: "check" | "warmup" | "practice" | "repair" | "unit" | "review" | "card" | "stream" | "past";
  itemId: string;
  skillIds: string[];
  lessonId?: string;
  group?: string;
  difficulty: number;
  correct: boolean;
  /** Right first time and without a hint. */
  unaided: boolean;
  at: number;
  ms?: number;
  /** Cards only: 1 "Again" to 4 "Easy". */
  rating?: number;
}

/** How far a student has come in one lesson. */
export interface LessonState {
  /** The lesson's id. */
  docId: string;
  version: number;
  /** Every pick and order of this run follows from it. */
  seed: string;
  /** The current step's place in the lesson. */
  step: number;
  /** The ids of the steps, in the order in which they were first opened. */
  seen: string[];
  /** By the question's id. */
  q: Record<string, AnswerRecord>;
  /** For each group that is checked, the id of the question that was picked. */
  picks: Record<string, string>;
  repairs: RepairEntry[];
  startedAt: number;
  updatedAt: number;
  /** How well the student recalled the lesson at its end, 1 to 4. */
  recall?: number;
  finishedAt?: number;
}

export interface AnswerRecord {
  /** Null while only hints were taken. */
  answer: LessonAnswer | null;
  correct: boolean;
  /** The first try was right, without a hint. */
  unaided: boolean;
  hints: number;
  tries: number;
  /** The question may be answered once more. */
  open: boolean;
}

/** A question that puts a missed one right. It waits as long as `correct` is missing. */
export interface RepairEntry {
  group: string;
  q: string;
  answer?: LessonAnswer;
  correct?: boolean;
}

/** One piece of learner state as it travels between computers. */
export interface LearnerStateItem {
  key: string;
  state: unknown;
  updatedAt: number;
}
