import { HelpScreen } from "~/components/help/help-screen.tsx";
import { isSetupComplete, isSignedIn } from "~/lib/session.ts";
import { AppShell } from "~/x/shell/app-shell.tsx";

/** Also for who can't get in: without the rail, whose pages they may not see. */
export default function HelpPage() {
  if (!isSignedIn() || !isSetupComplete()) return <HelpScreen />;
  return (
    <AppShell activePage="settings">
      <HelpScreen />
    </AppShell>
  );
}
