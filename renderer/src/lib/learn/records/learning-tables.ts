import type { LearnerEvent } from "#common/learn/learner-records.ts";

/** A document as it was downloaded. */
interface StoredDoc {
  id: string;
  kind: DocKind;
  /** The subject's slug; "_" for what belongs to none. */
  subject: string;
  version: number;
  hash: string;
  body: unknown;
  updatedAt: string;
}

export type DocKind = "manifest" | "lesson" | "reading" | "card" | "syllabus";

export interface StoredEvent {
  id: string;
  body: LearnerEvent;
  at: number;
  /** The server has it, or will never take it. */
  synced: boolean;
}

export interface StoredState {
  key: string;
  body: unknown;
  /** The newer of two values wins, on whichever computer it was made. */
  updatedAt: number;
  synced: boolean;
}

export interface Tables {
  docs: StoredDoc;
  events: StoredEvent;
  state: StoredState;
}

export type TableName = keyof Tables;

export const docKey = (kind: DocKind, id: string) => `${kind}|${id}`;

/** What each table keeps its records under. */
const KEYS: { [Name in TableName]: (record: Tables[Name]) => string } = {
  docs: ({ kind, id }) => docKey(kind, id),
  events: ({ id }) => id,
  state: ({ key }) => key,
};

export const TABLES = Object.keys(KEYS) as TableName[];

export const keyOf = <Name extends TableName>(table: Name, record: Tables[Name]) => KEYS[table](record);
