import { Timer } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import type { ResultSummary } from "~/lib/practice/result/result-summary.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { buildRetryIncorrectSession } from "~/lib/practice/session-builders.ts";
import { useStartTest } from "~/lib/practice/setup/use-start-test.ts";

interface NextTestProps {
  result: TestResult;
  summary: ResultSummary;
}

/** The suggested next test. Missing if the result's questions are no longer kept. */
export function NextTest({ result, summary: { wrong, blank, hasQuestions } }: NextTestProps) {
  const startTest = useStartTest();
  const missed = wrong + blank;
  if (missed === 0) {
    return (
      <Action href={pathTo("mock")}>
        <Timer size={20} /> Sit a full mock
      </Action>
    );
  }
  if (!hasQuestions) return null;
  return (
    <Action onClick={() => startTest(buildRetryIncorrectSession(result))}>
      Practise the {missed} you missed
    </Action>
  );
}
