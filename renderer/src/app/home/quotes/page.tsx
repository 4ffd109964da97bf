import { ExperienceGate } from "~/components/experience-gate.tsx";
import { SavedQuotesScreen } from "~/components/home/saved-quotes-screen.tsx";
import { pathTo } from "~/lib/pages.ts";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function SavedQuotesPage() {
  return (
    <AppShell activePage="home">
      <ExperienceGate flag="voice_v2_enabled" fallback={pathTo("home")}>
        <SavedQuotesScreen />
      </ExperienceGate>
    </AppShell>
  );
}
