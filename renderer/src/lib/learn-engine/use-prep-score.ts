import { useEffect, useState } from "react";
import { getPrepScore, type PrepScore } from "./prep-score.ts";

/** Null until the learning log has been read. Hand in the same list each time. */
export function usePrepScore(subjects: string[]) {
  const [prep, setPrep] = useState<PrepScore | null>(null);
  useEffect(() => void getPrepScore(subjects).then(setPrep), [subjects]);
  return prep;
}
