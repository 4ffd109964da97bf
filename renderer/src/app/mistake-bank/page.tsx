import { MistakeBankScreen } from "~/components/practice/mistakes/mistake-bank-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function MistakeBankPage() {
  return (
    <AppShell activePage="tests">
      <MistakeBankScreen />
    </AppShell>
  );
}
