import { useLocation, useSearchParams } from "react-router";
import { SettingsScreen } from "~/components/account/settings/settings-screen.tsx";

/** Each link here opens its own section, also while the settings are open. */
export default function SettingsPage() {
  const { key } = useLocation();
  const [query] = useSearchParams();
  return <SettingsScreen key={key} section={query.get("section")} />;
}
