/** Returns the text that the calculator shows for an expression. */
export function outcomeOf(expression: string) {
  const value = evaluateExpression(expression);
  if (value === null) return "Err";
  // Round to twelve digits, which hides the rounding error of 0.1 + 0.2.
  return String(Number.isInteger(value) ? value : Number(value.toPrecision(12)));
}

/**
 * Like `outcomeOf`, but without rounding, with Infinity for a division by 0, and with "+" allowed before a number.
 */
export function exactOutcomeOf(expression: string) {
  if (/\+\+|[-−]{2}/.test(expression)) return "Err";
  const value = evaluated(expression.replace(/(^|[-−+*×/÷])\+/g, "$1"));
  return value === null ? "Err" : String(value);
}

/** Returns the value of an expression, or null if it is invalid. */
function evaluateExpression(text: string) {
  // Reject infinity at once: dividing a number by it would give 0.
  const value = evaluated(text, (product) => (Number.isFinite(product) ? product : Number.NaN));
  return Number.isFinite(value) ? value : null;
}

function evaluated(text: string, checked = (product: number) => product) {
  const written = text.replaceAll("×", "*").replaceAll("÷", "/").replaceAll("−", "-").replace(/\s+/g, "");
  const tokens = written.match(/[\d.]+|./g) ?? [];
  let isSound = true;
  const value = sum();
  return isSound && tokens.length === 0 ? value : null;

  // These functions are a recursive descent parser: each one removes its part from the front of `tokens`.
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
    return checked(value);
  }

  function factor(): number {
    const token = tokens.shift();
    if (token === "-") return -factor();
    if (token === "(") {
      const value = sum();
      isSound &&= tokens.shift() === ")";
      return value;
    }
    isSound &&= /^(\d+\.?\d*|\.\d+)$/.test(token ?? "");
    return Number(token);
  }
}
