/*
 * Converts the markup in which content is written to the application's three formats: HTML for questions, explanations
 * and passages, plain text with formulas for written papers and cards, markdown for notes.
 */

const FORMULA = /(\\\([\s\S]*?\\\)|\\\[[\s\S]*?\\\])/g;
const BLOCK = "table|thead|tbody|tr|th|td|ul|ol|li|p";

/** Returns HTML on one line: only some screens show line breaks of the source, so all are written as tags. */
export const toHtml = (written: string) =>
  written
    .trim()
    .replace(FORMULA, (formula) => formula.replaceAll("\n", " "))
    .replace(/(?:<br ?\/?>)?[ \t]*\n/g, "<br>")
    .replace(/[ \t]+/g, " ")
    .replace(/ ?<br ?\/?> ?/g, "<br>")
    .replace(new RegExp(`(?:<br>| )*(</?(?:${BLOCK})\\b[^>]*>)(?:<br>| )*`, "g"), "$1");

/** Returns plain text with line breaks, [TABLE] blocks, and characters such as "²" for powers. */
export const toPlainText = (written: string) =>
  toHtml(written)
    .replace(/<table>(.*?)<\/table>/g, (_, rows: string) => tableBlock(cellsOf(rows)))
    .split(FORMULA)
    .map((piece, position) => (position % 2 === 1 ? piece : withoutMarkup(piece)))
    .join("")
    .trim();

/** Returns markdown. Tables and quotations become HTML, as the notes' markdown has neither. */
export const toNote = (body: string) =>
  body
    .trim()
    .replace(/(?:^\|.*\|\n?)+/gm, (table) => `${htmlTable(table)}\n`)
    .replace(
      /(?:^> ?.*\n?)+/gm,
      (quoted) => `<blockquote>${toHtml(quoted.replace(/^> ?/gm, ""))}</blockquote>\n`,
    );

function htmlTable(written: string) {
  const [head = [], , ...rows] = written
    .trim()
    .split("\n")
    .map((line) =>
      line
        .replace(/^\||\|$/g, "")
        .split("|")
        .map((cell) => cell.trim()),
    );
  const row = (tag: string) => (cells: string[]) =>
    `<tr>${cells.map((cell) => `<${tag}>${cell}</${tag}>`).join("")}</tr>`;
  return `<table><thead>${row("th")(head)}</thead><tbody>${rows.map(row("td")).join("")}</tbody></table>`;
}

const cellsOf = (rows: string) =>
  [...rows.matchAll(/<tr>(.*?)<\/tr>/g)].map(([, cells = ""]) =>
    [...cells.matchAll(/<t[hd]>(.*?)<\/t[hd]>/g)].map(([, cell = ""]) => cell),
  );

/** The student fills in empty cells. They get a "…", as the application would drop them otherwise. */
const tableBlock = (rows: string[][]) =>
  `[TABLE]<br>${rows.map((cells) => cells.map((cell) => cell || "…").join(" | ")).join("<br>")}<br>[/TABLE]`;

const withoutMarkup = (html: string) =>
  html
    .replace(/<(sup|sub)>(.*?)<\/\1>/g, (_, place: "sup" | "sub", text: string) => inCharacters(place, text))
    .replace(/<li>/g, "\n• ")
    .replace(/<br>|<\/p>|<\/ul>|<\/ol>/g, "\n")
    .replace(/<[^>]*>/g, "")
    .replaceAll("&lt;", "<")
    .replaceAll("&gt;", ">")
    .replaceAll("&amp;", "&");

const PLAIN = "0123456789+−";
const PLACED = { sup: "⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻", sub: "₀₁₂₃₄₅₆₇₈₉₊₋" };

/** Returns superscript or subscript characters, or a formula if some don't exist. */
function inCharacters(place: "sup" | "sub", text: string) {
  const characters = [...text].map((character) => PLACED[place][PLAIN.indexOf(character)]);
  if (characters.every(Boolean)) return characters.join("");
  return `\\(${place === "sup" ? "^" : "_"}{\\text{${text}}}\\)`;
}
