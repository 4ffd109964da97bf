import { COMMANDS, GAP, SIGNS, script, withGaps } from "./formula-commands.ts";

/** A command, a line break, a gap to fill in, or one sign. */
const TOKEN = /\\[a-zA-Z]+|\\\\(?:\[[\d.]+\w+\])?|__+|\\?./gsu;
/** Commands that only change how something looks. */
const STYLE = new RegExp(
  String.raw`^\\(?:${[
    "!|left|right|middle|[bB]igg?[lrm]?|(?:no)?limits|[a-z]+style|(?:math|text)[a-z]*|operatorname|boldsymbol",
    "bm|bf|rm|it|mbox|boxed|(?:wide)?hat|underline|(?:over|under)brace|hline",
  ].join("|")})$`,
);
const BLANK = /^(?:\\[,:; ]|\\q?quad|~)$/;

/** Deeper nesting could exhaust the stack. */
const DEEPEST = 40;

/** Returns TeX as plain text, with brackets where the meaning needs them. Faulty TeX is read as far as possible. */
export function plainFormula(tex: string) {
  const written = tex.replace(/\s+|\\(?:left|right)\./g, " ").match(TOKEN) ?? [];
  const tokens = written.filter((token) => !STYLE.test(token));
  let next = 0;
  let depth = 0;

  function readUntil(end?: string) {
    let text = "";
    while (next < tokens.length) {
      const token = tokens[next++] ?? "";
      if (token === end) break;
      text += read(token);
    }
    return text;
  }

  function read(token: string) {
    if (depth === DEEPEST) return /^[\\{}^_]/.test(token) ? "" : token;
    depth++;
    const text = readPiece(token);
    depth--;
    return text;
  }

  function readPiece(token: string): string {
    if (token === "{") return readUntil("}");
    if (token === "}") return "";
    if (token === "^" || token === "_") return script(token, argument());
    if (token === "\\begin") return environment(argument());
    if (token.startsWith("\\\\")) return "\n";
    if (BLANK.test(token)) return " ";
    if (!/^\\[a-z]/i.test(token)) return token.replace("\\", "");
    return SIGNS.get(token) ?? (COMMANDS[token] ? command(COMMANDS[token]) : functionNamed(token.slice(1)));
  }

  /** Reads a group, a command with its arguments, or one sign. */
  function argument() {
    while (tokens[next] === " ") next++;
    const token = tokens[next];
    if (token === undefined || token === "}") return "";
    next++;
    return withGaps(read(token)).trim();
  }

  function command(write: (...read: string[]) => string) {
    const optional = [];
    if (tokens[next] === "[") {
      next++;
      optional.push(withGaps(readUntil("]")));
    }
    const text = write(...Array.from({ length: write.length }, argument), ...optional);
    return (tokens[next] === "^" && text.length > 1 ? `(${text})` : text) + GAP;
  }

  /** Reads a function's name with its scripts, as in "log₂ 8". */
  function functionNamed(name: string) {
    let text = name;
    while (tokens[next] === "^" || tokens[next] === "_") text += read(tokens[next++] ?? "");
    text = GAP + withGaps(text);
    const after = tokens[next] === " " ? next + 1 : next;
    if (tokens[after]?.endsWith("frac")) return `${text}(${argument()})`;
    return tokens[next] === "(" ? text : text + GAP;
  }

  function environment(name: string) {
    if (name === "array") argument();
    const rows = readUntil("\\end").split("\n");
    const isClosed = tokens[next - 1] === "\\end";
    argument();
    if (isClosed && name.includes("matrix")) return "[matrix]";
    const between = /^(?:align|split|gather)/.test(name) ? " " : ", ";
    return rows
      .map((row) => row.trim().replace(/^& ?|[,;]$/g, ""))
      .map((row) => row.replace(/ ?,? ?& ?/g, between))
      .filter(Boolean)
      .join("; ");
  }

  return withGaps(readUntil());
}
