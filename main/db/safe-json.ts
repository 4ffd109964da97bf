/** Parses the text of a JSON column. Returns `otherwise` if it is empty or damaged. */
export function safeJson<Value>(text: string | null | undefined, otherwise: Value): Value {
  if (!text) return otherwise;
  try {
    return JSON.parse(text) as Value;
  } catch {
    return otherwise;
  }
}
