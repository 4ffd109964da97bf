import type { DataTable, TableColumn, TableRow } from "../../../../core/data/practicals/practical.ts";
import { evaluateDerivedFormula } from "../../../../core/data/practicals/practical-formula.ts";
import { isWithin, type Score } from "./attempt.ts";

/** The student's input in a row, by column key. */
export type Typed = Record<string, string>;

type Values = TableRow["values"];

/** Returns all values of a row: the given ones, the student's input and the calculated column. */
export function filledRow({ columns, derivedColumn }: DataTable, row: TableRow, typed: Typed): Values {
  const values = { ...row.values, ...typed };
  if (!derivedColumn) return values;
  const numbers = Object.fromEntries(columns.map(({ key }) => [key, numberIn(values[key])]));
  return { ...values, [derivedColumn.key]: evaluateDerivedFormula(derivedColumn.formula, numbers) };
}

/** Returns true if no editable cell is empty. */
export const isFilled = ({ columns, rows }: DataTable, typed: Typed[]) =>
  rows.every((row, at) =>
    columns.every(({ key, editable }) => !editable || textIn({ ...row.values, ...typed[at] }, key) !== ""),
  );

/** Returns undefined if the cell isn't graded. */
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

/** Returns the text of a read-only cell. */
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
