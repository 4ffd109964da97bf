/** Code and displayed formulas, or what stands between two single dollar signs on one line. */
const CODE_OR_PIECE =
  /```[\s\S]*?```|`[^`]+`|\$\$[\s\S]*?\$\$|(?<![\w\\$])\$(?=\S)([^$\n]{1,300})(?<=\S)\$(?!\d)/g;

/** The tutor also writes formulas as `$x^2$`. With `\(x^2\)` in their place they are told from money. */
export const withoutDollars = (reply: string) =>
  reply.replace(CODE_OR_PIECE, (found, piece?: string) =>
    piece === undefined || isMoney(piece) ? found : `\\(${piece}\\)`,
  );

/** "$5 or 10$": an amount, and words that aren't part of a formula's own commands. */
const isMoney = (piece: string) =>
  /^\d/.test(piece) && /[a-z]{2}/i.test(piece.replace(/\\[a-z]+|{[^}]*}/gi, ""));
