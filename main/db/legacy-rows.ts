import { getTableColumns } from "drizzle-orm";
import type { SQLiteTable } from "drizzle-orm/sqlite-core";

/** A row as the legacy pages and backup files know it: every column under its own name. */
export const toLegacyRow = (table: SQLiteTable, row: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(getTableColumns(table)).map(([key, { name }]) => [name, row[key]]));

export const fromLegacyRow = (table: SQLiteTable, row: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(getTableColumns(table)).map(([key, { name }]) => [key, row[name]]));
