import { endedEarly } from "~/lib/practice/history/counted-results.ts";
import type { TestResult } from "~/lib/practice/results.ts";

/** Explains why average and best score can differ from those in the list of tests. */
export const PracticeNote = ({ history }: { history: TestResult[] }) =>
  history.some(endedEarly) && (
    <p className="note mt-3">
      Practice counts for your scores if you answer at least half of it. The questions you leave blank don't
      lower them.
    </p>
  );
