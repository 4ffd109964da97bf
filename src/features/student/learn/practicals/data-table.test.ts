import { expect, test } from "vitest";
import type { DataTable } from "../../../../core/data/practicals/practical.ts";
import { cellText, filledRow, isFilled, tableScore } from "./data-table.ts";

const titre = { key: "titre", label: "Titre" };
const titration = (tolerance: number, initial: string | number = 0): DataTable => ({
  columns: [
    { key: "final", label: "Final", editable: true },
    { key: "initial", label: "Initial", editable: true },
    titre,
  ],
  rows: [{ label: "First", values: { final: "", initial }, expected: { titre: 24.5 } }],
  derivedColumn: { key: "titre", formula: { op: "subtract", args: ["final", "initial"], clampMin: 0 } },
  tolerance,
});

test.each([
  ["the last value above that is within tolerance", 0.6, "25.1", 1],
  ["the last one below", 0.6, "23.9", 1],
  ["the first one outside", 0.6, "25.2", 0],
  ["the very value, written otherwise", 0, " 24.50 ", 1],
  ["a value beside it without any tolerance", 0, "24.6", 0],
  ["what isn't a number counts as 0", 0.6, "about 24.5", 0],
])("marks %s", (_case, tolerance, final, earned) => {
  expect(tableScore(titration(tolerance), [{ final }])).toEqual({ earned, max: 1 });
});

test("a table can be checked once no editable cell is empty", () => {
  const table = titration(0.6);
  expect(isFilled(table, [{}])).toBe(false);
  expect(isFilled(table, [{ final: "24.5" }])).toBe(true);
  expect(isFilled(table, [{ final: "24.5", initial: "" }])).toBe(false);
});

test("a calculated value shows two decimals, or a dash if it isn't a number", () => {
  const table = titration(0.6, 3);
  expect(cellText(table, titre, filledRow(table, table.rows[0] as never, { final: "2" }))).toBe("0.00");
  const quotient: DataTable = {
    ...table,
    derivedColumn: { key: "titre", formula: { op: "divide", args: ["final", "initial"] } },
  };
  const row = filledRow(quotient, table.rows[0] as never, { final: "2", initial: "0" });
  expect(cellText(quotient, titre, row)).toBe("—");
  expect(tableScore(quotient, [{ final: "2", initial: "0" }]).earned).toBe(0);
});

test("a table without graded cells earns 0 of 1 points", () => {
  const table = titration(0.6);
  const rows = [{ label: "First", values: {} }];
  expect(tableScore({ ...table, rows }, [{}])).toEqual({ earned: 0, max: 1 });
});
