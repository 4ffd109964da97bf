import { getTableColumns } from "drizzle-orm";
import type { SQLiteTable } from "drizzle-orm/sqlite-core";

/** A row with the database's column names, as the legacy pages and backup files use it. */
export const toLegacyRow = (table: SQLiteTable, row: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(getTableColumns(table)).map(([key, { name }]) => [name, row[key]]));

export const fromLegacyRow = (table: SQLiteTable, row: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(getTableColumns(table)).map(([key, { name }]) => [key, row[name]]));
