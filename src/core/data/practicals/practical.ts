import type { DerivedFormula } from "./practical-formula.ts";

/** A virtual experiment. Built-in ones have a `subject`, those from the server a `subjectSlug`. */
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

/** Each type except "intro" and "summary" has its content in a field of its own, such as `reading`. */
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
  /** False for apparatus that is offered only to mislead the student. */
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
  /** True if the student fills in this column. */
  editable?: boolean;
}

/** Values are stored by column key. */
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
