import { EMPHASIS } from "../rich-text/emphasis.ts";
import { tableOf } from "../rich-text/explanation-tables.ts";
import { aroundMath } from "../rich-text/math.ts";
import { withoutDollars } from "./dollar-formulas.ts";

/** The markdown of the tutor's replies as HTML with typeset math. Markup in a reply shows as it is written. */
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

/** So that no line of a program is taken for a heading, a list or a paragraph's end. */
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
    // Steps with something between them are several lists, and still count on.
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
  // Only lines with bars at both ends, such as |AB| = |CD|.
  if (!TABLE_RULE.test(rule)) return `<p>${lines.join("<br>")}</p>`;
  return tableOf(rows, head);
}
