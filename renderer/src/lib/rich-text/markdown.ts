import { EMPHASIS } from "./emphasis.ts";
import { aroundMath } from "./math.ts";

/**
 * Converts the markdown of notes, lessons and announcements to HTML with typeset math. HTML in the text is kept, so
 * escape other people's texts before, or pass a sanitizer as `clean`.
 */
export const mdToHtml = (text: string | null | undefined, clean = (html: string) => html) =>
  text ? aroundMath(text, (rest) => clean(blocks(rest))) : "";

const HEADING = /^(#{1,3}) (.*)/s;
const BULLET = /^[-*] (.*)/s;
const NUMBERED = /^\d+\. (.*)/s;

function blocks(text: string) {
  const lines = text.split("\n");
  let html = "";
  /** The number that continues the last numbered list. */
  let next = 0;
  for (let at = 0; at < lines.length; ) {
    const line = lines[at] ?? "";
    const listed = BULLET.test(line) ? BULLET : NUMBERED.test(line) ? NUMBERED : undefined;
    if (listed) {
      const items = itemsFrom(lines.slice(at), listed);
      const entries = items.map((item) => `<li>${marked(item)}</li>`).join("");
      if (listed === BULLET) html += `<ul>${entries}</ul>`;
      else {
        // Blank lines and paragraphs end a list, but its numbers go on after them.
        const first = Number.parseInt(line, 10) === next ? next : 1;
        html += `<ol${first > 1 ? ` start="${first}"` : ""}>${entries}</ol>`;
        next = first + items.length;
      }
      at += items.length;
      continue;
    }
    html += blockOf(line);
    at += 1;
  }
  return html;
}

function blockOf(line: string) {
  if (line.trim() === "") return "";
  const [, signs, title = ""] = HEADING.exec(line) ?? [];
  if (signs) return `<h${signs.length}>${marked(title)}</h${signs.length}>`;
  return `<p>${marked(line)}</p>`;
}

/** Returns the texts of the consecutive list items from the first line on. */
function itemsFrom(lines: string[], kind: RegExp) {
  const end = lines.findIndex((line) => !kind.test(line));
  return lines.slice(0, end === -1 ? undefined : end).map((line) => kind.exec(line)?.[1] ?? "");
}

const marked = (text: string) =>
  text
    .replace(/\*\*\*(.+?)\*\*\*/gs, "<strong><em>$1</em></strong>")
    .replace(/\*\*(.+?)\*\*/gs, "<strong>$1</strong>")
    .replace(EMPHASIS, "<em>$1</em>")
    .replace(/`(.+?)`/gs, "<code>$1</code>");
