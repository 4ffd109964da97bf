import { publish } from "../../publish.ts";

/** Calculates a column of a practical's table from other columns. Each argument is a number or a column key. */
export interface DerivedFormula {
  op: "add" | "subtract" | "multiply" | "divide" | "pow";
  args: (number | string)[];
  clampMin?: number | null;
  /** Decimal places. */
  round?: number | null;
}

publish({ evaluateDerivedFormula });

/** Returns Infinity or NaN after a division by zero. */
export function evaluateDerivedFormula(formula: DerivedFormula, row: Record<string, number>) {
  const { clampMin, round } = formula;
  const values = formula.args.map((arg) => (typeof arg === "number" ? arg : (row[arg] ?? 0)));
  const value = resultOf(formula.op, values);
  const clamped = Math.max(clampMin ?? Number.NEGATIVE_INFINITY, value);
  return typeof round === "number" ? Math.round(clamped * 10 ** round) / 10 ** round : clamped;
}

function resultOf(op: DerivedFormula["op"], values: number[]) {
  const [first = 0, ...others] = values;
  switch (op) {
    case "add":
      return values.reduce((sum, value) => sum + value, 0);
    case "subtract":
      return others.reduce((left, value) => left - value, first);
    case "multiply":
      return values.reduce((product, value) => product * value, 1);
    case "divide":
      return others.reduce((left, value) => left / value, first);
    case "pow":
      return first ** (others[0] ?? 1);
    default:
      // A newer server may send an operation that this version doesn't know.
      return 0;
  }
}
