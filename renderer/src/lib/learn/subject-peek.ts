import { stored } from "../storage/stored.ts";

/** Whether students know by now that the name of their subject on the cover can be changed. */
export interface SubjectPeek {
  /** How often the next subject has been shown for a moment. */
  shown?: number;
  /** They have opened the list of their subjects. */
  used?: boolean;
}

const MOST_PEEKS = 3;

/** Answers whether the next subject may be shown for a moment now, and counts it. */
export function takePeek() {
  const peek = stored.subjectPeek.read();
  const shown = Math.max(0, Number(peek.shown) || 0);
  if (peek.used === true || shown >= MOST_PEEKS) return false;
  stored.subjectPeek.keep({ ...peek, shown: shown + 1 });
  return true;
}

export const endPeeks = () => stored.subjectPeek.keep({ ...stored.subjectPeek.read(), used: true });
