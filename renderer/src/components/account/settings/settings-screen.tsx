import "./settings.css";
import {
  Bell,
  CircleUserRound,
  HardDrive,
  Info,
  type LucideIcon,
  Palette,
  ShieldCheck,
  Volume2,
} from "lucide-react";
import { type ComponentType, useEffect, useState } from "react";
import { purgeStoredPassword } from "~/lib/account/profile-fields.ts";
import { AboutTab } from "./about-tab.tsx";
import { AppearanceTab } from "./appearance-tab.tsx";
import { ProfileTab } from "./profile-tab.tsx";
import { RemindersTab } from "./reminders-tab.tsx";
import { SecurityTab } from "./security-tab.tsx";
import { SoundTab } from "./sound-tab.tsx";
import { StorageTab } from "./storage-tab.tsx";

interface SettingsTab {
  key: string;
  label: string;
  hint: string;
  icon: LucideIcon;
  Content: ComponentType;
}

const SETTINGS_TABS: [SettingsTab, ...SettingsTab[]] = [
  { key: "profile", label: "Profile", hint: "Name and picture", icon: CircleUserRound, Content: ProfileTab },
  { key: "notifications", label: "Notifications", hint: "Reminders", icon: Bell, Content: RemindersTab },
  {
    key: "sound",
    label: "Sound & narration",
    hint: "Effects and the AI voice",
    icon: Volume2,
    Content: SoundTab,
  },
  { key: "appearance", label: "Appearance", hint: "Light or dark", icon: Palette, Content: AppearanceTab },
  {
    key: "storage",
    label: "Storage & data",
    hint: "Downloads and backups",
    icon: HardDrive,
    Content: StorageTab,
  },
  {
    key: "security",
    label: "Security & account",
    hint: "Password, sign out, deletion",
    icon: ShieldCheck,
    Content: SecurityTab,
  },
  { key: "about", label: "About", hint: "Version and legal", icon: Info, Content: AboutTab },
];

/** Opens the section with this key, or the first section if there is none. */
export function SettingsScreen({ section }: { section: string | null }) {
  const [tab, setTab] = useState(() => SETTINGS_TABS.find(({ key }) => key === section) ?? SETTINGS_TABS[0]);
  const { label, Content } = tab;
  useEffect(purgeStoredPassword, []);

  return (
    <main className="screen settings">
      <nav aria-labelledby="settings-title">
        <h1 id="settings-title" className="title">
          Settings
        </h1>
        {SETTINGS_TABS.map((entry) => (
          <TabButton key={entry.key} tab={entry} isCurrent={entry === tab} onChoose={() => setTab(entry)} />
        ))}
      </nav>
      <section aria-labelledby="settings-section">
        <h2 id="settings-section" className="title">
          {label}
        </h2>
        <Content />
      </section>
    </main>
  );
}

interface TabButtonProps {
  tab: SettingsTab;
  isCurrent: boolean;
  onChoose: () => void;
}

const TabButton = ({ tab: { label, hint, icon: Icon }, isCurrent, onChoose }: TabButtonProps) => (
  <button type="button" aria-current={isCurrent ? "page" : undefined} onClick={onChoose}>
    <Icon size={20} />
    <span className="min-w-0">
      <span className="strong block truncate">{label}</span>
      <span className="note block truncate">{hint}</span>
    </span>
  </button>
);
