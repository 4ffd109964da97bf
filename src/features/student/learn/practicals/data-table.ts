import type { DataTable, TableColumn, TableRow } from "../../../../core/data/practicals/practical.ts";
import { evaluateDerivedFormula } from "../../../../core/data/practicals/practical-formula.ts";
import { isWithin, type Score } from "./attempt.ts";

/** What the student typed into a row, by the key of its column. */
export type Typed = Record<string, string>;

type Values = TableRow["values"];

/** A row as it is shown and marked: what was given, what was typed, and what follows from both. */
export function filledRow({ columns, derivedColumn }: DataTable, row: TableRow, typed: Typed): Values {
  const values = { ...row.values, ...typed };
  if (!derivedColumn) return values;
  const numbers = Object.fromEntries(columns.map(({ key }) => [key, numberIn(values[key])]));
  return { ...values, [derivedColumn.key]: evaluateDerivedFormula(derivedColumn.formula, numbers) };
}

/** Every cell that the student fills holds something. */
export const isFilled = ({ columns, rows }: DataTable, typed: Typed[]) =>
  rows.every((row, at) =>
    columns.every(({ key, editable }) => !editable || textIn({ ...row.values, ...typed[at] }, key) !== ""),
  );

/** Undefined for a cell that isn't marked. */
export function isCellRight({ tolerance }: DataTable, { expected }: TableRow, values: Values, key: string) {
  const target = expected?.[key];
  return target === undefined ? undefined : isWithin(numberIn(values[key]), target, tolerance);
}

export function tableScore(table: DataTable, typed: Typed[]): Score {
  const marks = table.rows.flatMap((row, at) => {
    const values = filledRow(table, row, typed[at] ?? {});
    return Object.keys(row.expected ?? {}).map((key) => isCellRight(table, row, values, key));
  });
  return { earned: marks.filter(Boolean).length, max: Math.max(marks.length, 1) };
}

/** What stands in a cell that the student can't fill. */
export function cellText({ derivedColumn }: DataTable, { key }: TableColumn, values: Values) {
  const value = values[key];
  if (typeof value !== "number") return value ?? "";
  if (!Number.isFinite(value)) return "—";
  return key !== derivedColumn?.key && Number.isInteger(value) ? String(value) : value.toFixed(2);
}

export const textIn = (values: Values, key: string) => String(values[key] ?? "");

const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

function numberIn(value: number | string | undefined) {
  if (typeof value === "number") return value;
  const text = value?.trim() ?? "";
  return DECIMAL.test(text) ? Number(text) : 0;
}
