/*
 * Builds a table step in which the student types readings, sees the calculated cells follow, and
 * has the answers marked. Keystrokes go into `typed`, which has one record per row. `refresh`
 * combines those records with the rows to fill the cells that aren't inputs and to enable the
 * button. `checkTable` walks the same cells to mark and lock them, then records the score and
 * finishes the step.
 */
import type { DataTable, TableColumn } from "../../../../core/data/practicals/practical.ts";
import { el } from "../../../../core/element.ts";
import type { Attempt } from "./attempt.ts";
import { cellText, filledRow, isCellRight, isFilled, type Typed, tableScore, textIn } from "./data-table.ts";

/** A table for the student's readings. The calculated column is updated while they type. */
export function tableStep(table: DataTable, attempt: Attempt) {
  // Holds only what was typed. Values prefilled from `row.values` are not copied here, so
  // `filledRow` is given the row as well.
  const typed: Typed[] = table.rows.map(() => ({}));
  const cells = table.rows.map((row, at) =>
    table.columns.map((column) => {
      // The kind of element matters later: `refresh` writes text only into cells that aren't
      // inputs, and `checkTable` disables only inputs.
      if (!column.editable) return el("span");
      const input = el("input", {
        className: "input",
        placeholder: "—",
        inputMode: "decimal",
        autocomplete: "off",
        value: textIn(row.values, column.key),
        ariaLabel: `${headOf(column)}, ${row.label}`,
        oninput: () => {
          typed[at] = { ...typed[at], [column.key]: input.value };
          refresh();
        },
      });
      return input;
    }),
  );
  const check = el("button", { className: "action primary", onclick: checkTable }, "Check answers");
  const note = el("p", { className: "note", role: "status" });
  // Goes through the button because `click()` does nothing while it is disabled, so an incomplete
  // table isn't checked.
  attempt.offer({ checkTable: () => check.click() });
  refresh();

  function refresh() {
    forEachCell((cell, column, values) => {
      if (!(cell instanceof HTMLInputElement)) cell.textContent = cellText(table, column, values);
    });
    check.disabled = !isFilled(table, typed);
  }

  function checkTable() {
    forEachCell((cell, column, values, row) => {
      const isDerived = column.key === table.derivedColumn?.key;
      const isRight = isCellRight(table, row, values, column.key);
      // An undefined result means there is no verdict, so the cell gets neither colour nor title.
      if ((column.editable || isDerived) && isRight !== undefined) {
        cell.classList.add(isRight ? "right" : "wrong");
        cell.title = isRight ? "Within tolerance" : "Outside tolerance";
      }
      if (cell instanceof HTMLInputElement) cell.disabled = true;
    });
    attempt.recordScore(tableScore(table, typed));
    note.textContent = "Green = within tolerance, red = re-check your reading/calculation.";
    check.hidden = true;
    attempt.finishStep();
  }

  function forEachCell(
    visit: (
      cell: HTMLElement,
      column: TableColumn,
      values: ReturnType<typeof filledRow>,
      row: DataTable["rows"][number],
    ) => void,
  ) {
    for (const [at, row] of table.rows.entries()) {
      const values = filledRow(table, row, typed[at] ?? {});
      for (const [place, column] of table.columns.entries()) {
        // `cells` was mapped from the same rows and columns, so both indexes match.
        const cell = cells[at]?.[place];
        if (cell) visit(cell, column, values, row);
      }
    }
  }

  return [
    el(
      "table",
      {},
      el(
        "thead",
        {},
        el(
          "tr",
          {},
          table.columns.map((column) => el("th", { scope: "col", className: "label" }, headOf(column))),
        ),
      ),
      el(
        "tbody",
        {},
        cells.map((row) =>
          el(
            "tr",
            {},
            row.map((cell) => el("td", {}, cell)),
          ),
        ),
      ),
    ),
    note,
    check,
  ];
}

const headOf = ({ label, unit }: TableColumn) => (unit ? `${label} (${unit})` : label);
