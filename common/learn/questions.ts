import type { ContentBlock } from "./blocks.ts";
import type { Figure } from "./figures.ts";

/** A question of a lesson, a reading or a card. Its texts are marked up like those of the blocks. */
export type LessonQuestion = AnyQuestion &
  (
    | { mode: "choice"; options: QuestionOption[] }
    /** Any number of the options are right. */
    | { mode: "multi"; options: QuestionOption[] }
    | { mode: "number"; answer: number; tolerance?: number; unit?: string; traps: Trap<number>[] }
    | { mode: "text"; accept: string[]; traps?: Trap<string>[] }
    /** The items stand in the right order. */
    | { mode: "order"; items: string[]; why: string }
    | { mode: "match"; pairs: { left: string; right: string }[]; why: string }
  );

type QuestionMode = LessonQuestion["mode"];

/** One mode of question: `QuestionOf<"number">`. */
export type QuestionOf<Mode extends QuestionMode> = Extract<LessonQuestion, { mode: Mode }>;

interface AnyQuestion {
  id: string;
  stem: string;
  skill: string;
  /** The questions of one group ask the same in different ways. */
  group?: string;
  /** The step of the lesson that teaches what is asked. */
  teaches?: string;
  /** On the learner model's logit scale; 0 when it is missing. */
  difficulty?: number;
  hints?: string[];
  solution?: ContentBlock[];
  figure?: Figure;
  figureAlt?: string;
}

export interface QuestionOption {
  id: string;
  text: string;
  correct: boolean;
  /** Feedback for a student who chose it. */
  why: string;
}

/** A wrong answer that results from a common mistake. */
interface Trap<Value> {
  value: Value;
  why: string;
}

export type LessonAnswer =
  | { mode: "choice"; id: string }
  | { mode: "multi"; ids: string[] }
  | { mode: "number" | "text"; raw: string }
  | { mode: "order"; items: string[] }
  /** From each left text to the right text that was chosen for it. */
  | { mode: "match"; pairs: Record<string, string> };
