import { aroundFormulaBars } from "./math.ts";

/** The tables of a text as plain lines, for where there is no room for columns. */
export const renderPlainTables = (text: string) =>
  aroundFormulaBars(text, (marked) =>
    marked.replace(/\[TABLE\]([\s\S]*?)\[\/TABLE\]/g, (_block, table: string) => {
      const lines = partsOf(table, "\n").map((line) => `• ${partsOf(line, "|").join("  ·  ")}`);
      return lines.length > 0 ? `\n${lines.join("\n")}\n` : "";
    }),
  );

const partsOf = (text: string, border: string) =>
  text
    .split(border)
    .map((part) => part.trim())
    .filter(Boolean);
