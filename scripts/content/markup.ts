/*
 * People write content in one form; the application shows it in three. Questions, explanations and
 * passages are shown as HTML, written papers and cards as plain text with formulas, notes as markdown.
 */

const FORMULA = /(\\\([\s\S]*?\\\)|\\\[[\s\S]*?\\\])/;
const BLOCK = "table|thead|tbody|tr|th|td|ul|ol|li|p";

/** HTML on one line: some places keep the ends of lines and others don't, so only tags may make them. */
export const toHtml = (written: string) =>
  written
    .trim()
    .replace(/\n[ \t]*\n\s*/g, "<br><br>")
    .replace(/[ \t\n]+/g, " ")
    .replace(/ ?<br ?\/?> ?/g, "<br>")
    .replace(new RegExp(`(?:<br>| )*(</?(?:${BLOCK})\\b[^>]*>)(?:<br>| )*`, "g"), "$1");

/** Plain text: lines by line ends, tables as the blocks that written papers know, powers by their characters. */
export const toPlainText = (written: string) =>
  toHtml(written)
    .replace(/<table>(.*?)<\/table>/g, (_, rows: string) => tableBlock(cellsOf(rows)))
    .split(FORMULA)
    .map((piece, position) => (position % 2 === 1 ? piece : withoutMarkup(piece)))
    .join("")
    .trim();

/** The title stands apart, and the notes' markdown has neither tables nor quotations, so these go in as HTML. */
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

/** An empty cell is one that the student fills in; left empty, it would close up. */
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

/** What has no raised or lowered character of its own becomes a formula. */
function inCharacters(place: "sup" | "sub", text: string) {
  const characters = [...text].map((character) => PLACED[place][PLAIN.indexOf(character)]);
  if (characters.every(Boolean)) return characters.join("");
  return `\\(${place === "sup" ? "^" : "_"}{\\text{${text}}}\\)`;
}
