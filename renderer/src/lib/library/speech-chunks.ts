import { spoken } from "../learn/inline-markup.ts";
import { escapeLooseSigns } from "../rich-text/clean-html.ts";
import { sayFormulas } from "../rich-text/math.ts";

/** Limit of the speech services in characters. Shorter chunks also start sooner. */
const LONGEST_CHUNK = 900;

/** Splits a note into chunks of whole sentences for reading aloud. */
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

/** The spoken text of a note, without markup. */
const wordsOf = (content: string) =>
  textOf(sayFormulas(content.replace(TABLE_RULE, ""), spoken))
    .replace(RAISED, sayRaised)
    .replace(/[#*`_>|\\{}]/g, " ")
    .replace(/\s+/g, " ")
    .trim();

/** Matches the line under a table's header. */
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

/** Superscript digits after a number or letter, as in 10²³; a voice would say "1023". */
const RAISED = /(?<=[\p{L}\d)])[⁰¹²³⁴-⁻]+/gu;
const POWERS: Record<string, string> = { 2: "squared", 3: "cubed" };

/** Exponents are spoken as "to the power"; charges, as in Cu²⁺, are left as they are. */
function sayRaised(raised: string) {
  const sign = raised.normalize("NFKC").trim();
  if (!/\d/.test(sign)) return raised;
  return ` ${/^[−-]?\d+$/.test(sign) ? (POWERS[sign] ?? `to the power ${sign}`) : sign} `;
}

/** Ends each row of a table as a sentence, so that the voice pauses. */
function pauseAfter(block: Element) {
  if (block.matches("td, th")) return block.nextElementSibling ? ", " : ". ";
  return " ";
}
