import { TestSetupScreen } from "~/components/practice/setup/test-setup-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function TestSetupPage() {
  return (
    <AppShell activePage="tests">
      <TestSetupScreen />
    </AppShell>
  );
}
