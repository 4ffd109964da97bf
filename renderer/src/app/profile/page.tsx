import { Navigate } from "react-router";
import { ProfileScreen } from "~/components/account/profile/profile-screen.tsx";
import { ExperienceSwitch } from "~/components/experience-gate.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

/** If the profile sheet is enabled, it replaces this page. */
export default function ProfilePage() {
  return (
    <ExperienceSwitch flag="learn_hub_v2_enabled" legacy={<ProfileScreen />}>
      <Navigate to={pathTo("home", { hub: 1 })} replace />
    </ExperienceSwitch>
  );
}
