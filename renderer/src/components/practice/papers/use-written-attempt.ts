import { useState } from "react";
import {
  attemptKey,
  loadAttempt,
  saveAttempt,
  type TheoryAttempt,
} from "~/lib/practice/papers/written-attempt.ts";

/** The student's work on one paper. Every change is saved at once; `isStored` tells whether the last one was. */
export function useWrittenAttempt(subject: string, examBody: string, year: string, paper: number) {
  const key = attemptKey(subject, examBody, year, paper);
  const [kept, setKept] = useState(() => ({ attempt: loadAttempt(key), isStored: true }));
  const change = (changed: Partial<TheoryAttempt>) =>
    setKept(saveAttempt(key, { ...kept.attempt, ...changed }));
  return { ...kept, change };
}
