import { HomeScreen } from "~/components/home/home-screen.tsx";
import { AppShell } from "~/x/shell/app-shell.tsx";

export default function HomePage() {
  return (
    <AppShell activePage="home">
      <HomeScreen />
    </AppShell>
  );
}
