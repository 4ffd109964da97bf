import { ExperienceGate } from "~/components/experience-gate.tsx";
import { UnitTestScreen } from "~/components/learn/unit-test/unit-test-screen.tsx";
import { pathTo } from "~/lib/pages.ts";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function UnitTestPage() {
  return (
    <ExperienceGate flag="learn_v2_enabled" fallback={pathTo("learn")}>
      <AppShell activePage="learn">
        <UnitTestScreen />
      </AppShell>
    </ExperienceGate>
  );
}
