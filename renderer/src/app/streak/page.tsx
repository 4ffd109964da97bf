import { StreakScreen } from "~/components/home/streak-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function StreakPage() {
  return (
    <AppShell activePage="home">
      <StreakScreen />
    </AppShell>
  );
}
