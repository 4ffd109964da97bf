import { useSearchParams } from "react-router";
import { PaperLibraryScreen } from "~/components/practice/papers/paper-library-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function PapersPage() {
  const [query] = useSearchParams();
  return (
    <AppShell activePage="tests">
      <PaperLibraryScreen key={query.toString()} request={Object.fromEntries(query)} />
    </AppShell>
  );
}
