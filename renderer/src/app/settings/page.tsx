import { useLocation, useSearchParams } from "react-router";
import { SettingsScreen } from "~/components/account/settings/settings-screen.tsx";

/**
 * Remounts the screen on every navigation, so that a link opens its section even if the settings are already open.
 */
export default function SettingsPage() {
  const { key } = useLocation();
  const [query] = useSearchParams();
  return <SettingsScreen key={key} section={query.get("section")} />;
}
