/** Matches a first sentence that is followed by another one. */
const FIRST_SENTENCE = /^([^\n\r<]{30,170}?[.!?])\s+(?=[A-Z\d"'“”‘’(])/;
const ABBREVIATION = /\b(e\.g|i\.e|etc|vs|Dr|Mr|Mrs|Ms|St|No|Fig|approx|cf|viz)\.$/i;
const SHORTEST_REST = 40;

/** Separates the first sentence of an explanation, if it can stand alone. */
export function splitLeadSentence(html: string): { lead: string | null; rest: string } {
  const text = html.trim();
  const whole = { lead: null, rest: text };
  if (/\\\(|\\\[|\$\$|\\frac|\\sqrt/.test(text) || /^[|[<]/.test(text)) return whole;
  const [matched = "", lead = ""] = FIRST_SENTENCE.exec(text) ?? [];
  const rest = text.slice(matched.length);
  if (!lead || ABBREVIATION.test(lead) || rest.length < SHORTEST_REST) return whole;
  return { lead, rest };
}
