import { aroundFormulaBars } from "./math.ts";

/** Converts tables to plain lines, for previews without room for columns. */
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
