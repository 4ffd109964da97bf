import type { TableName, Tables } from "./learning-tables.ts";

/** What can be done inside a transaction. Whether a change is stored shows when the whole transaction is. */
export interface Transaction {
  get<Name extends TableName>(table: Name, key: string): Promise<Tables[Name] | undefined>;
  /** In ascending order of their keys. */
  all<Name extends TableName>(table: Name, range?: KeyRange): Promise<Tables[Name][]>;
  put<Name extends TableName>(table: Name, record: Tables[Name]): void;
  remove(table: TableName, key: string): void;
  clear(table: TableName): void;
}

interface KeyRange {
  /** How the keys begin. */
  beginning?: string;
  /** The last key of what was read before. */
  after?: string;
  limit?: number;
}

/** It may wait for its records only: a transaction ends as soon as nothing is asked of it. */
export type Work<Result> = (transaction: Transaction) => Promise<Result>;

export interface Database {
  /** All of the work is stored, or nothing of it. */
  run<Result>(mode: "readonly" | "readwrite", tables: TableName[], work: Work<Result>): Promise<Result>;
}
