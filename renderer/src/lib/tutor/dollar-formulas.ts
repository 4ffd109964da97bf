/**
 * Matches code and display math (to skip them), and text between two single dollar signs on one line. If a digit or a
 * cell's name follows, they are amounts of money, or references in a spreadsheet as in "=SUM($A1:$A$10)". Formulas don't
 * end with ":" or "(" either, as in "=SUM($A:$A)" and "$5 ($x$ each)".
 */
const CODE_OR_PIECE =
  /```[\s\S]*?```|`[^`]+`|\$\$[\s\S]*?\$\$|(?<![\w\\$])\$(?=\S)([^$\n]{1,300})(?<=[^\s:(])\$(?!\d|[A-Z]{1,2}\$?\d)/g;

/** Converts formulas written as `$x^2$` to `\(x^2\)`, but not amounts of money. */
export const withoutDollars = (reply: string) =>
  reply.replace(CODE_OR_PIECE, (found, piece?: string) =>
    piece === undefined || isMoney(piece) ? found : `\\(${piece}\\)`,
  );

/** True for text such as "$5 or 10$": a number, or words that aren't TeX commands. */
const isMoney = (piece: string) =>
  /^\d/.test(piece) && /[a-z]{2}/i.test(piece.replace(/\\[a-z]+|{[^}]*}/gi, ""));
