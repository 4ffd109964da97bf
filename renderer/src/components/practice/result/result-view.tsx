import { ClipboardCheck } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { EmptyState, Page, PageHeader } from "~/components/page-layout.tsx";
import { useSurfaceFlag } from "~/lib/flags.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { ClassicResult } from "./classic-result.tsx";
import { ResultViewV2 } from "./result-view-v2.tsx";

/** A finished test, in the version that the server's flag selects. */
export function ResultView({ result }: { result: TestResult | null }) {
  const isNewer = useSurfaceFlag("session_v2_enabled");
  if (result) return isNewer ? <ResultViewV2 result={result} /> : <ClassicResult result={result} />;
  return (
    <Page>
      <PageHeader title="Your result" back={pathTo("tests")} backLabel="Back to Tests" />
      <EmptyState
        icon={ClipboardCheck}
        title="No result to show"
        description="Finish a test and its result, with what to revise next, appears here."
        action={<Action href={pathTo("tests")}>Go to Tests</Action>}
      />
    </Page>
  );
}
