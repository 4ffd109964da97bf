import type { ContentBlock } from "./blocks.ts";
import type { LessonQuestion } from "./questions.ts";

/* Documents of the learn area, in the format in which they are written, sent and stored. */

export interface LessonDoc {
  /** Lower-case letters, digits and hyphens. */
  id: string;
  version: number;
  /** The subject's slug. */
  subject: string;
  unit: string;
  /** The syllabus topic that its past questions belong to. */
  topic?: string;
  title: string;
  summary?: string;
  steps: LessonStep[];
  questions: LessonQuestion[];
  skills: LessonSkill[];
  cards: LessonCard[];
  keyPoints: string[];
  terms?: KeyTerm[];
  formulas?: KeyFormula[];
}

export interface LessonStep {
  id: string;
  kind: StepKind;
  title: string;
  blocks: ContentBlock[];
  /** Check steps only: one question of each of these groups is asked. */
  groups?: string[];
  /** An alternative explanation. */
  alt?: ContentBlock[];
  /** Warm-ups only: text to read again before trying. */
  refresher?: ContentBlock[];
  /** Wrap-ups only: the student explains from memory and compares with the model. */
  recall?: { prompt: string; model: string[] };
}

export type StepKind =
  "why" | "warmup" | "explain" | "predict" | "example" | "yourturn" | "mistake" | "check" | "wrapup";

interface LessonSkill {
  id: string;
  title: string;
  /** Prerequisite skills, also of other lessons. */
  requires?: string[];
}

export interface LessonCard {
  id: string;
  skill: string;
  front: string;
  back: string;
}

export interface KeyTerm {
  term: string;
  meaning: string;
}

interface KeyFormula {
  label: string;
  tex: string;
  /** Read aloud in its place. */
  alt: string;
  when: string;
}

/** A note or a practical. */
export interface ReadingDoc {
  id: string;
  kind: ReadingKind;
  version: number;
  title: string;
  summary: string;
  sections: { id: string; title: string; blocks: ContentBlock[] }[];
  keyPoints: string[];
  terms?: KeyTerm[];
  /** The lesson on the same topic. */
  lesson?: string;
  sources: string[];
  questions: LessonQuestion[];
}

export type ReadingKind = "note" | "practical";

/** One card of the card stream. */
export interface StreamCardDoc {
  id: string;
  version: number;
  subject: string;
  archetype: string;
  level: 1 | 2 | 3;
  unit?: string;
  concept: string;
  examinable: boolean;
  skills: string[];
  hook: string;
  blocks: ContentBlock[];
  questions: LessonQuestion[];
  reveal?: ContentBlock[];
  explore: ExploreLink[];
  /** The flashcard for students who save this card. */
  save: { front: string; back: string };
}

export interface ExploreLink {
  kind: string;
  target: string;
  label: string;
}

/** The amount of content of each subject. */
export interface SubjectIndex {
  subjects: SubjectIndexEntry[];
}

export interface SubjectIndexEntry {
  subject: string;
  lessons: number;
  notes?: number;
  practicals?: number;
  cards: number;
}

/** A subject's units, lessons and readings. A hash changes whenever its document does. */
export interface SubjectManifest {
  subject: string;
  units: LearnUnit[];
  lessons: ManifestLesson[];
  readings?: ManifestReading[];
}

export interface LearnUnit {
  id: string;
  title: string;
  summary: string;
}

export interface ManifestLesson {
  id: string;
  title: string;
  summary: string;
  minutes: number;
  unitId: string;
  hash: string;
  skills: { id: string }[];
}

export interface ManifestReading {
  id: string;
  kind: ReadingKind;
  title: string;
  unitId: string;
  minutes: number;
  summary: string;
  hash: string;
}

export interface StreamManifest {
  cards: { id: string; hash: string }[];
}

export interface VersionedDoc<Doc> {
  version: number;
  hash: string;
  doc: Doc;
}
