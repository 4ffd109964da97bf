import { useState } from "react";
import {
  attemptKey,
  loadAttempt,
  saveAttempt,
  type TheoryAttempt,
} from "~/lib/practice/papers/written-attempt.ts";

/**
 * The student's answers to a paper. Each change is stored at once; `isStored` is false if the last one couldn't be.
 */
export function useWrittenAttempt(subject: string, examBody: string, year: string, paper: number) {
  const key = attemptKey(subject, examBody, year, paper);
  const [kept, setKept] = useState(() => ({ attempt: loadAttempt(key), isStored: true }));
  const change = (changed: Partial<TheoryAttempt>) =>
    setKept(saveAttempt(key, { ...kept.attempt, ...changed }));
  return { ...kept, change };
}
