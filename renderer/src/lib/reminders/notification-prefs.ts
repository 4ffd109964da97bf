import { assertStored } from "../storage/storage.ts";
import { stored } from "../storage/stored.ts";

const REMINDERS = ["exam_reminder", "daily_reminder", "streak_motivation", "flashcard_review"] as const;

/** Which reminders the student wants. */
export type NotificationPrefs = Record<(typeof REMINDERS)[number], boolean>;

/** Returns the settings; reminders are on by default. */
export function loadNotifPrefs(prefs = stored.reminderPrefs.read()) {
  return Object.fromEntries(REMINDERS.map((name) => [name, prefs[name] !== false])) as NotificationPrefs;
}

export const saveNotifPref = (name: keyof NotificationPrefs, isOn: boolean) =>
  assertStored(
    stored.reminderPrefs.write({ ...stored.reminderPrefs.read(), [name]: isOn }),
    "Your reminders",
  );
