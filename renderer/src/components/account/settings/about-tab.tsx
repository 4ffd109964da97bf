import { ExternalLink, FileText, Shield } from "lucide-react";
import { useState } from "react";
import { WEBSITE } from "#common/settings.ts";
import { Action } from "~/components/action.tsx";
import { Group, Row } from "~/components/page-kit.tsx";
import { checkForUpdates } from "~/lib/account/check-for-updates.ts";
import { bridge } from "~/lib/bridge.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useVisitQuery } from "~/lib/use-visit-query.ts";
import { SettingsInfoRow, SettingsSection } from "./settings-section.tsx";

const LEGAL_LINKS = [
  { label: "Privacy Policy", address: `${WEBSITE}/privacy`, icon: Shield },
  { label: "Terms of Service", address: `${WEBSITE}/terms`, icon: FileText },
];

export const AboutTab = () => (
  <>
    <ThisApp />
    <SettingsSection title="Help">
      <div className="flex flex-wrap gap-2.5">
        <Action kind="secondary" href={pathTo("help")}>
          Help & FAQ
        </Action>
        <Action kind="secondary" href={pathTo("tickets")}>
          Support tickets
        </Action>
      </div>
    </SettingsSection>
    <SettingsSection title="Legal" description="These are the same terms the app store listings point at.">
      <Group>
        {LEGAL_LINKS.map(({ label, address, icon }) => (
          <Row
            key={label}
            icon={icon}
            title={label}
            trailing={<ExternalLink size={18} />}
            onClick={() => openOutside(address)}
          />
        ))}
      </Group>
    </SettingsSection>
  </>
);

function ThisApp() {
  const { data: version } = useVisitQuery([], async () => (await bridge()?.getAppVersion()) ?? null);
  const [isChecking, setIsChecking] = useState(false);
  const [message, setMessage] = useState("");

  async function check() {
    setMessage("");
    setIsChecking(true);
    setMessage(await checkForUpdates());
    setIsChecking(false);
  }
  return (
    <SettingsSection title="This app">
      <Group>
        <SettingsInfoRow label="Version" value={version || "—"} />
        <SettingsInfoRow label="Platform" value="Desktop" />
      </Group>
      <div className="mt-3 flex flex-wrap items-center gap-x-4 gap-y-2">
        <Action kind="secondary" busy={isChecking && "Checking…"} onClick={check}>
          Check for updates
        </Action>
        <p role="status" className="note">
          {message}
        </p>
      </div>
    </SettingsSection>
  );
}
