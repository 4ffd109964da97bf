import { CircleHelp, Download, History, LogOut, type LucideIcon, MessageSquare, School } from "lucide-react";
import { Group, Row } from "~/components/page-kit.tsx";
import { type PagePath, pathTo } from "~/lib/navigation/pages.ts";
import { useLogOut } from "../use-log-out.ts";

const PROFILE_ACCOUNT_LINKS: { label: string; icon: LucideIcon; page: PagePath }[] = [
  { label: "My school", icon: School, page: pathTo("myschool") },
  { label: "Manage downloaded subjects", icon: Download, page: pathTo("subject-manager") },
  { label: "Test history", icon: History, page: pathTo("test-history") },
  { label: "Help & FAQ", icon: CircleHelp, page: pathTo("help") },
  { label: "Contact support", icon: MessageSquare, page: pathTo("new-ticket") },
];

export function AccountLinks() {
  const { logOut, dialog } = useLogOut();
  return (
    <>
      <Group label="Account">
        {PROFILE_ACCOUNT_LINKS.map(({ label, icon, page }) => (
          <Row key={label} icon={icon} title={label} href={page} />
        ))}
        <Row icon={LogOut} title="Log out" trailing={false} onClick={logOut} />
      </Group>
      {dialog}
    </>
  );
}
