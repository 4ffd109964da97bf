import { evaluateExpression } from "#common/learn/expression.ts";

/** Returns the value of an input such as "2√3" or "π÷4", or undefined if it isn't a number yet. */
export function typedValue(typed: string) {
  const written = typed
    .replace(/√(π|[\d.]+)/g, "sqrt($1)")
    .replaceAll("π", "(pi)")
    .replaceAll("²", "^(2)")
    .replaceAll("×", "*")
    .replaceAll("÷", "/")
    // Adds the multiplication signs that are left out in "2√3".
    .replace(/(?<=[\d.)])(?=[s(])|(?<=\))(?=[\d.])/g, "*");
  try {
    return evaluateExpression(written);
  } catch {
    return undefined;
  }
}
