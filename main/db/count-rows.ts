import { count, type SQL } from "drizzle-orm";
import type { SQLiteTable } from "drizzle-orm/sqlite-core";
import type { QuestionBank } from "./connection.ts";

export const countRows = (bank: QuestionBank, table: SQLiteTable, condition?: SQL) =>
  bank.select({ count: count() }).from(table).where(condition).get()?.count ?? 0;
