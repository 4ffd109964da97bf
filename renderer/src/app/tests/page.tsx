import { useSearchParams } from "react-router";
import { TestsScreen } from "~/components/practice/overview/tests-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function TestsPage() {
  const [query] = useSearchParams();
  return (
    <AppShell activePage="tests">
      <TestsScreen key={query.toString()} request={Object.fromEntries(query)} />
    </AppShell>
  );
}
