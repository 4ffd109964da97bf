import { messageOf } from "#common/failure.ts";
import { Action } from "~/components/action.tsx";
import { Group } from "~/components/page-kit.tsx";
import { SwitchRow } from "~/components/switch.tsx";
import { loadNotifPrefs, type NotificationPrefs, saveNotifPref } from "~/lib/reminders/notification-prefs.ts";
import { sendTestNotification } from "~/lib/reminders/reminders.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { tell } from "~/lib/tell.ts";
import { SettingsSection } from "./settings-section.tsx";

const REMINDER_ROWS: { key: keyof NotificationPrefs; title: string; description: string }[] = [
  {
    key: "exam_reminder",
    title: "Exam countdown",
    description: "90, 60, 30 and 14 days before your exam, and every day of the last week.",
  },
  { key: "daily_reminder", title: "Daily study reminder", description: "Once a day, from 9 AM." },
  { key: "streak_motivation", title: "Streak nudge", description: "8 PM, if you have not studied yet." },
  { key: "flashcard_review", title: "Flashcards due", description: "6 PM, when cards are waiting." },
];

export function RemindersTab() {
  const prefs = loadNotifPrefs(useStored(stored.reminderPrefs));

  function change(key: keyof NotificationPrefs, isOn: boolean) {
    try {
      saveNotifPref(key, isOn);
    } catch (failure) {
      tell.error(messageOf(failure));
    }
  }
  return (
    <>
      <SettingsSection
        title="Reminders"
        description="These arrive as desktop notifications while Vazuzevu is running. Turn off anything you do not want."
      >
        <Group>
          {REMINDER_ROWS.map(({ key, title, description }) => (
            <SwitchRow
              key={key}
              title={title}
              subtitle={description}
              checked={prefs[key]}
              onChange={(isOn) => change(key, isOn)}
            />
          ))}
        </Group>
      </SettingsSection>
      <SettingsSection
        title="Not sure they are getting through?"
        description="Send one now to check your computer is allowing notifications from Vazuzevu."
      >
        <Action kind="secondary" onClick={sendTestNotification}>
          Send a test
        </Action>
      </SettingsSection>
    </>
  );
}
