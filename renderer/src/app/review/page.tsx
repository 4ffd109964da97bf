import { useSearchParams } from "react-router";
import { PerformanceScreen } from "~/components/practice/history/performance-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function ReviewPage() {
  const [query] = useSearchParams();
  const result = query.get("result");
  return (
    <AppShell activePage={result === null ? "review" : "tests"}>
      <PerformanceScreen key={result} result={result} />
    </AppShell>
  );
}
