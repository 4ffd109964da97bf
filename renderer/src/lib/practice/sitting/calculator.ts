/** What the calculator shows for an expression as it was typed. */
export function outcomeOf(expression: string) {
  const value = evaluateExpression(expression);
  if (value === null) return "Err";
  // Twelve digits hide what binary arithmetic adds to 0.1 + 0.2.
  return String(Number.isInteger(value) ? value : Number(value.toPrecision(12)));
}

/** The same to the last digit, and with an infinity where something is divided by 0. Signs may stand before a number. */
export function exactOutcomeOf(expression: string) {
  if (/\+\+|--/.test(expression)) return "Err";
  const value = evaluated(expression.replace(/(^|[-+*/])\+/g, "$1"));
  return value === null ? "Err" : String(value);
}

/** The value of an expression of the four operations, or null when it is not one. */
function evaluateExpression(text: string) {
  // A number divided by an infinity on the way would come back as 0.
  const value = evaluated(text, (product) => (Number.isFinite(product) ? product : Number.NaN));
  return Number.isFinite(value) ? value : null;
}

function evaluated(text: string, checked = (product: number) => product) {
  const written = text.replaceAll("×", "*").replaceAll("÷", "/").replaceAll("−", "-").replace(/\s+/g, "");
  const tokens = written.match(/[\d.]+|./g) ?? [];
  let isSound = true;
  const value = sum();
  return isSound && tokens.length === 0 ? value : null;

  // Each reads its part off the front of the tokens.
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
