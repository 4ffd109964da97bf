import type { DerivedFormula } from "./practical-formula.ts";

/** An experiment at the screen. One that ships names its subject, one from the server the subject's slug. */
export interface Practical {
  id: string;
  subject?: string;
  subjectSlug?: string;
  title: string;
  topic: string;
  examBodies: string[];
  durationMins: number;
  objective: string;
  steps: PracticalStep[];
}

/** Each type but "intro" and "summary" has a part of its own, by the name of what the student does there. */
export interface PracticalStep {
  id: string;
  type: string;
  title: string;
  body?: string;
  apparatus?: ApparatusItem[];
  procedure?: { id: string; text: string }[];
  reading?: Reading;
  dataTable?: DataTable;
  mcq?: PracticalQuestion;
}

interface ApparatusItem {
  id: string;
  name: string;
  icon: string;
  /** The others on the shelf are there to mislead. */
  essential: boolean;
}

export interface Reading {
  instrument: string;
  instructions: string;
  unit: string;
  min: number;
  max: number;
  step: number;
  target: number;
  tolerance: number;
  resultLabel: string;
  onTargetNote?: string;
}

export interface DataTable {
  columns: TableColumn[];
  rows: TableRow[];
  derivedColumn?: { key: string; formula: DerivedFormula };
  tolerance: number;
}

export interface TableColumn {
  key: string;
  label: string;
  unit?: string;
  /** The student fills it. */
  editable?: boolean;
}

/** Values by the key of their column. */
export interface TableRow {
  label: string;
  values: Record<string, number | string>;
  expected?: Record<string, number>;
}

interface PracticalQuestion {
  question: string;
  options: { id: string; text: string; correct: boolean }[];
  explanation: string;
}
