import { isRecord } from "#common/is-record.ts";
import { escapeHtml } from "~/lib/rich-text/escape-html.ts";

const ELEMENTS = { underline: "u", bold: "strong", italic: "em", sup: "sup", sub: "sub", highlight: "mark" };

interface Span {
  /** Index of the first character; `end` is exclusive. */
  start: number;
  end: number;
  style: keyof typeof ELEMENTS;
}

/**
 * Returns the text as HTML, with its formatted parts marked up. A text with valid spans is plain text, so it is
 * escaped. A text without them is HTML already.
 */
export function applySpans(text: unknown, spans: unknown) {
  if (typeof text !== "string") return "";
  const usable = (Array.isArray(spans) ? spans : []).filter((span) => isSpanOf(text, span));
  if (usable.length === 0) return text;
  const edges = new Set([0, text.length, ...usable.flatMap(({ start, end }) => [start, end])]);
  const cuts = [...edges].sort((one, other) => one - other);
  return cuts.map((start, at) => stretch(text, start, cuts[at + 1] ?? start, usable)).join("");
}

function stretch(text: string, start: number, end: number, spans: Span[]) {
  const covering = spans.filter((span) => span.start <= start && span.end >= end);
  const elements = new Set(covering.map(({ style }) => ELEMENTS[style]));
  const words = escapeHtml(text.slice(start, end));
  return words && [...elements].reduceRight((inner, name) => `<${name}>${inner}</${name}>`, words);
}

function isSpanOf(text: string, span: unknown): span is Span {
  if (!isRecord(span)) return false;
  const { start, end, style } = span as Partial<Span>;
  if (!Number.isInteger(start) || !Number.isInteger(end) || !Object.hasOwn(ELEMENTS, String(style)))
    return false;
  return 0 <= Number(start) && Number(start) < Number(end) && Number(end) <= text.length;
}
