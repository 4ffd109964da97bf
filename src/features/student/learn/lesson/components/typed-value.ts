import { evaluateExpression } from "#common/learn/expression.ts";

/** What "2√3" or "π÷4" comes to; nothing for what is no number yet, such as a point alone. */
export function typedValue(typed: string) {
  const written = typed
    .replace(/√(π|[\d.]+)/g, "sqrt($1)")
    .replaceAll("π", "(pi)")
    .replaceAll("²", "^(2)")
    .replaceAll("×", "*")
    .replaceAll("÷", "/")
    // Factors that stand side by side.
    .replace(/(?<=[\d.)])(?=[s(])|(?<=\))(?=[\d.])/g, "*");
  try {
    return evaluateExpression(written);
  } catch {
    return undefined;
  }
}
