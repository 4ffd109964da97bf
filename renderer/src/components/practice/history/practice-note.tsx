import { endedEarly } from "~/lib/practice/history/counted-results.ts";
import type { TestResult } from "~/lib/practice/results.ts";

/** Explains why averages and best scores can be higher than those in the list of tests. */
export const PracticeNote = ({ history }: { history: TestResult[] }) =>
  history.some(endedEarly) && (
    <p className="note mt-3">
      Practice that you end early counts by the questions you answered, if they are at least half of it.
    </p>
  );
