import { endedEarly } from "~/lib/practice/history/counted-results.ts";
import type { TestResult } from "~/lib/practice/results.ts";

/** Explains why averages and best scores can be higher than those in the list of tests. */
export const PracticeNote = ({ history }: { history: TestResult[] }) =>
  history.some(endedEarly) && (
    <p className="note mt-3">Questions that you leave blank in practice don't lower these figures.</p>
  );
