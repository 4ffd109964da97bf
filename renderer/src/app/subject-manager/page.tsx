import { SubjectManagerScreen } from "~/components/subjects/subject-manager-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function SubjectManagerPage() {
  return (
    <AppShell activePage="settings">
      <SubjectManagerScreen />
    </AppShell>
  );
}
