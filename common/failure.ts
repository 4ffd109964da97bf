/** What went wrong, in words. Anything can be thrown, not only errors. */
export const messageOf = (failure: unknown) => (failure instanceof Error ? failure.message : String(failure));

/** The same with all that lies behind it, for the log: "fetch failed" alone says nothing. */
export function fullMessageOf(failure: unknown): string {
  const { cause, code } = (failure ?? {}) as { cause?: unknown; code?: unknown };
  const message = messageOf(failure) || String(code ?? "");
  return cause ? `${message} (${fullMessageOf(cause)})` : message;
}

/**
 * The same for a student to read. Our own errors are written for them; what the system, the database or a parser
 * has to say is not, and becomes `otherwise`.
 */
export function sentenceOf(failure: unknown, otherwise: string) {
  const { name, code } = (failure ?? {}) as { name?: unknown; code?: unknown };
  if (/^(ENOSPC|EDQUOT|SQLITE_FULL)/.test(String(code))) return NO_ROOM;
  return name === "Error" && code === undefined ? messageOf(failure) : otherwise;
}

const NO_ROOM = "There is no room left on the disk. Free some space and try again.";
