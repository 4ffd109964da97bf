import type { FigureValue } from "./figures.ts";

export type Variables = Record<string, number>;
export type Expression = (variables: Variables) => number;

/** Evaluates a formula such as "2*sin(x)^2" with these variables. */
export const evaluateExpression = (source: FigureValue, variables: Variables = {}) =>
  compileExpression(source, Object.keys(variables))(variables);

const FUNCTIONS: Record<string, (...values: number[]) => number> = {
  sin: Math.sin,
  cos: Math.cos,
  tan: Math.tan,
  sqrt: Math.sqrt,
  abs: Math.abs,
  ln: Math.log,
  log: Math.log10,
  exp: Math.exp,
  min: Math.min,
  max: Math.max,
  round: Math.round,
  floor: Math.floor,
};
const CONSTANTS: Variables = { pi: Math.PI, e: Math.E };

const NUMBER = /\d+\.?\d*|\.\d+/y;
const NAME = /[A-Za-z_]\w*/y;
/** Ten times what a figure needs. A longer formula can only be an attempt to block the page. */
const MAX_LENGTH = 1000;

/**
 * Parses a formula into a function, for figures that need many values. `names` are the allowed variables. Throws if the
 * formula is invalid. A division by zero gives an infinite value.
 */
export function compileExpression(source: FigureValue, names: readonly string[]): Expression {
  if (typeof source === "number") return () => source;
  let at = 0;
  const fail = (reason: string) => new Error(`expr "${source}": ${reason} at ${at}`);
  if (source.length > MAX_LENGTH) throw fail("too long");

  const skipSpaces = () => {
    while (source[at] === " ") at += 1;
  };
  /** Consumes the next character if it is one of these. */
  const take = (signs: string) => {
    skipSpaces();
    const sign = source[at] ?? "";
    if (sign === "" || !signs.includes(sign)) return "";
    at += 1;
    return sign;
  };
  const read = (pattern: RegExp) => {
    pattern.lastIndex = at;
    const [token = ""] = pattern.exec(source) ?? [];
    at += token.length;
    return token;
  };

  function sum(): Expression {
    let total = term();
    for (let sign = take("+-"); sign; sign = take("+-")) {
      const [left, right] = [total, term()];
      total = sign === "+" ? (all) => left(all) + right(all) : (all) => left(all) - right(all);
    }
    return total;
  }
  function term(): Expression {
    let product = signed();
    for (let sign = take("*/"); sign; sign = take("*/")) {
      const [left, right] = [product, signed()];
      product = sign === "*" ? (all) => left(all) * right(all) : (all) => left(all) / right(all);
    }
    return product;
  }
  function signed(): Expression {
    const sign = take("+-");
    if (!sign) return power();
    const value = signed();
    return sign === "-" ? (all) => -value(all) : value;
  }
  function power(): Expression {
    const base = primary();
    if (!take("^")) return base;
    const exponent = signed();
    return (all) => base(all) ** exponent(all);
  }
  function primary(): Expression {
    if (take("(")) return closed(sum());
    const number = read(NUMBER);
    if (number) return () => Number(number);
    const name = read(NAME);
    if (!name) throw fail("unexpected character");
    return isCall() ? call(name) : named(name);
  }
  const closed = <Inside>(inside: Inside) => {
    if (!take(")")) throw fail("expected )");
    return inside;
  };
  const isCall = () => /^ *\(/.test(source.slice(at));
  function call(name: string): Expression {
    const compute = Object.hasOwn(FUNCTIONS, name) ? FUNCTIONS[name] : undefined;
    if (!compute) throw fail(`unknown function ${name}`);
    take("(");
    const values = [sum()];
    while (take(",")) values.push(sum());
    return closed((all: Variables) => compute(...values.map((value) => value(all))));
  }
  function named(name: string): Expression {
    if (names.includes(name)) return (all) => all[name] ?? Number.NaN;
    const constant = Object.hasOwn(CONSTANTS, name) ? CONSTANTS[name] : undefined;
    if (constant === undefined) throw fail(`unknown name ${name}`);
    return () => constant;
  }

  const expression = sum();
  skipSpaces();
  if (at < source.length) throw fail("trailing input");
  return expression;
}
