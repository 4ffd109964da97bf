/** The value of a JSON column; one that is empty or damaged reads as `otherwise`. */
export function safeJson<Value>(text: string | null | undefined, otherwise: Value): Value {
  if (!text) return otherwise;
  try {
    return JSON.parse(text) as Value;
  } catch {
    return otherwise;
  }
}
