/** What the calculator shows for an expression as it was typed. */
export function outcomeOf(expression: string) {
  const value = evaluateExpression(expression);
  if (value === null) return "Err";
  // Twelve digits hide what binary arithmetic adds to 0.1 + 0.2.
  return String(Number.isInteger(value) ? value : Number(value.toPrecision(12)));
}

/** The value of an expression of the four operations, or null when it is not one. */
export function evaluateExpression(text: string) {
  const written = text.replaceAll("×", "*").replaceAll("÷", "/").replaceAll("−", "-").replace(/\s+/g, "");
  const tokens = written.match(/[\d.]+|./g) ?? [];
  const value = sum();
  return tokens.length === 0 && Number.isFinite(value) ? value : null;

  // Each reads its part off the front of the tokens; what is malformed becomes NaN, and so does the whole.
  function sum() {
    let value = product();
    while (tokens[0] === "+" || tokens[0] === "-") {
      value = tokens.shift() === "+" ? value + product() : value - product();
    }
    return value;
  }

  function product() {
    let value = factor();
    while (tokens[0] === "*" || tokens[0] === "/") {
      value = tokens.shift() === "*" ? value * factor() : value / factor();
    }
    // A number divided by this infinity would come back as 0.
    return Number.isFinite(value) ? value : Number.NaN;
  }

  function factor(): number {
    const token = tokens.shift();
    if (token === "-") return -factor();
    if (token === "(") {
      const value = sum();
      return tokens.shift() === ")" ? value : Number.NaN;
    }
    return token && /^\d*\.?\d*$/.test(token) ? Number(token) : Number.NaN;
  }
}
