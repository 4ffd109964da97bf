import { aroundFormulaBars } from "./math.ts";

/** Converts the tables in an explanation, in both notations, to HTML. The other text isn't changed. */
export function explanationTablesToHtml<Text extends string | null | undefined>(text: Text) {
  if (!text?.includes("|")) return text;
  return aroundFormulaBars(text, (marked) =>
    pipeTables(marked.replace(/\[TABLE\]([\s\S]*?)\[\/TABLE\]/g, (_block, rows: string) => tableBlock(rows))),
  );
}

function tableBlock(text: string) {
  const rows = text.split("\n").filter((line) => line.trim() !== "" && !isSeparator(line));
  return rows.length === 0 ? "" : tableOf(rows);
}

function pipeTables(text: string) {
  const lines = text.split("\n");
  const done: string[] = [];
  for (let at = 0; at < lines.length; at += 1) {
    const line = lines[at] ?? "";
    if (!isRow(line) || !isSeparator(lines[at + 1] ?? "")) {
      done.push(line);
      continue;
    }
    const rest = lines.slice(at + 2);
    const end = rest.findIndex((next) => !isRow(next));
    const rows = end === -1 ? rest : rest.slice(0, end);
    done.push(tableOf(rows, line));
    at += 1 + rows.length;
  }
  return done.join("\n");
}

const isRow = (line: string) => /^\s*\|.*\|\s*$/s.test(line);
const isSeparator = (line: string) => /^\s*\|?\s*:?-{3,}:?\s*(\|\s*:?-{3,}:?\s*)*\|?\s*$/.test(line);

/** Converts lines with "|" between cells to a table. */
export function tableOf(rows: string[], head?: string) {
  const row = (line: string, cell: "th" | "td") =>
    `<tr>${cellsOf(line)
      .map((text) => `<${cell}>${text}</${cell}>`)
      .join("")}</tr>`;
  const header = head === undefined ? "" : `<thead>${row(head, "th")}</thead>`;
  const body = rows.map((line) => row(line, "td")).join("");
  return `<div class="table"><table>${header}<tbody>${body}</tbody></table></div>`;
}

const cellsOf = (line: string) =>
  line
    .trim()
    .replace(/^\|/, "")
    .replace(/\|$/, "")
    .split("|")
    .map((cell) => cell.trim());
