import { EMPHASIS } from "../rich-text/emphasis.ts";
import { tableOf } from "../rich-text/explanation-tables.ts";
import { aroundMath } from "../rich-text/math.ts";
import { withoutDollars } from "./dollar-formulas.ts";

/** Converts the tutor's markdown to HTML with typeset math. HTML in a reply is escaped. */
export const renderMarkdown = (content: string) => aroundMath(withoutDollars(content), toHtml, (tex) => tex);

const HEADING = /^(#{1,3})\s+(.+)/;
const BULLET = /^\s*[-*]\s+(.+)/;
const NUMBERED = /^\s*(\d+)\.\s+(.+)/;
const TABLE_ROW = /^\s*\|.*\|\s*$/;
const TABLE_RULE = /^\|?\s*:?-+:?\s*(\|\s*:?-+:?\s*)*\|?$/;

function toHtml(text: string) {
  const marked = withMarks(text);
  return blocks(marked.split("\n")) || `<p>${marked}</p>`;
}

const withMarks = (text: string) =>
  text
    .replaceAll("&", "&amp;")
    .replaceAll("<", "&lt;")
    .replaceAll(">", "&gt;")
    .replace(/```([\s\S]*?)```/g, (_, code: string) => `<pre><code>${onOneLine(code.trim())}</code></pre>`)
    .replace(/`([^`]+)`/g, "<code>$1</code>")
    .replace(/\*\*(.+?)\*\*/g, "<strong>$1</strong>")
    .replace(EMPHASIS, "<em>$1</em>");

/** Encodes line breaks in code, so that its lines aren't parsed as headings, lists or paragraphs. */
const onOneLine = (code: string) => code.replaceAll("\n", "&#10;");

function blocks(lines: string[]) {
  let html = "";
  let paragraph: string[] = [];
  let table: string[] = [];
  let list: "ul" | "ol" | undefined;

  function endParagraph() {
    if (paragraph.length > 0) html += `<p>${paragraph.join("<br>")}</p>`;
    paragraph = [];
  }
  function endTable() {
    if (table.length > 0) html += tableOrLines(table);
    table = [];
  }
  function goOnIn(kind: typeof list, number = 1) {
    if (kind === list) return;
    // Numbered steps with other content in between become several lists, which continue the numbering.
    const start = number === 1 ? "" : ` start="${number}"`;
    html += (list ? `</${list}>` : "") + (kind ? `<${kind}${start}>` : "");
    list = kind;
  }

  for (const line of lines) {
    if (TABLE_ROW.test(line) || (table.length > 0 && line.includes("|"))) {
      endParagraph();
      goOnIn(undefined);
      table.push(line.trim());
      continue;
    }
    endTable();
    const [, signs, title] = HEADING.exec(line) ?? [];
    const [, bullet] = BULLET.exec(line) ?? [];
    const [, number, step] = NUMBERED.exec(line) ?? [];
    const item = bullet ?? step;
    if (signs || item || line.trim() === "") endParagraph();
    if (item && !signs) {
      if (bullet) goOnIn("ul");
      else goOnIn("ol", Number(number));
      html += `<li>${item}</li>`;
      continue;
    }
    goOnIn(undefined);
    if (signs) html += `<h${signs.length}>${title}</h${signs.length}>`;
    else if (line.trim() !== "") paragraph.push(line);
  }
  endTable();
  endParagraph();
  goOnIn(undefined);
  return html;
}

function tableOrLines(lines: string[]) {
  const [head = "", rule = "", ...rows] = lines;
  // Not a table, just lines that start and end with a bar, such as |AB| = |CD|.
  if (!TABLE_RULE.test(rule)) return `<p>${lines.join("<br>")}</p>`;
  return tableOf(rows, head);
}
