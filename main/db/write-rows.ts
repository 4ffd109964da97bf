import { getTableColumns } from "drizzle-orm";
import { getTableConfig, type SQLiteTable } from "drizzle-orm/sqlite-core";
import type { QuestionBank } from "./connection.ts";

/**
 * Writes whole rows; one whose id is stored already replaces it. A prepared statement run for each row
 * takes a fifth of the time that the query builder needs for the same rows in batches.
 */
export function writeRows(bank: QuestionBank, table: SQLiteTable, rows: Record<string, unknown>[]) {
  const columns = Object.entries(getTableColumns(table));
  const names = columns.map(([, column]) => column.name);
  const write = bank.$client.prepare(`
    INSERT INTO ${getTableConfig(table).name} (${names.join(", ")})
    VALUES (${names.map(() => "?").join(", ")})
    ON CONFLICT (id) DO UPDATE SET ${names.map((name) => `${name} = excluded.${name}`).join(", ")}
  `);
  bank.$client.transaction(() => {
    for (const row of rows) write.run(columns.map(([key]) => row[key] ?? null));
  })();
}
