import { spoken } from "../learn/inline-markup.ts";
import { escapeLooseSigns } from "../rich-text/clean-html.ts";
import { sayFormulas } from "../rich-text/math.ts";

/** The voices take no longer texts at once, and a shorter one is heard sooner. */
const LONGEST_CHUNK = 900;

/** A note as it is read aloud: whole sentences, as many at once as a voice takes. */
export function speechChunks(title: string, content: string) {
  const sentences = `${title}. ${wordsOf(content)}`.trim().split(/(?<=[.!?])\s+/);
  const chunks = [""];
  for (const sentence of sentences) {
    const last = chunks.at(-1) ?? "";
    if (last !== "" && last.length + sentence.length > LONGEST_CHUNK) chunks.push(`${sentence} `);
    else chunks[chunks.length - 1] = `${last}${sentence} `;
  }
  return chunks.map((chunk) => chunk.trim()).filter(Boolean);
}

/** What is heard of a note: its words, without anything that only says how they look. */
const wordsOf = (content: string) =>
  textOf(sayFormulas(content.replace(TABLE_RULE, ""), spoken))
    .replace(RAISED, sayRaised)
    .replace(/[#*`_>|\\{}]/g, " ")
    .replace(/\s+/g, " ")
    .trim();

/** The line under a table's head. */
const TABLE_RULE = /^[ \t|:-]*---[ \t|:-]*$/gm;
const INLINE = "a, b, code, em, i, mark, small, span, strong, sub, sup, u";

function textOf(html: string) {
  const { body } = new DOMParser().parseFromString(escapeLooseSigns(html), "text/html");
  for (const unheard of body.querySelectorAll("script, style")) unheard.remove();
  for (const raised of body.querySelectorAll("sup")) {
    const isPower = /[\p{L}\d)]$/u.test(raised.previousSibling?.textContent ?? "");
    if (isPower) raised.textContent = sayRaised(raised.textContent);
  }
  for (const block of body.querySelectorAll(`:not(${INLINE})`)) block.append(pauseAfter(block));
  return body.textContent;
}

/** Behind a number or a letter, as in 10²³; a voice would say "1023". */
const RAISED = /(?<=[\p{L}\d)])[⁰¹²³⁴-⁻]+/gu;
const POWERS: Record<string, string> = { 2: "squared", 3: "cubed" };

/** A charge, as in Cu²⁺, is said as it stands. */
function sayRaised(raised: string) {
  const sign = raised.normalize("NFKC").trim();
  if (!/\d/.test(sign)) return raised;
  return ` ${/^[−-]?\d+$/.test(sign) ? (POWERS[sign] ?? `to the power ${sign}`) : sign} `;
}

/** A table is heard cell by cell, each row as a sentence. */
function pauseAfter(block: Element) {
  if (block.matches("td, th")) return block.nextElementSibling ? ", " : ". ";
  return " ";
}
