/*
 * Shows a switch for each of three reminders and saves a change immediately. The preferences are
 * read once, when the module loads, and only set the initial positions; from then on the switches
 * hold the state.
 */
import { messageOf } from "#common/failure.ts";
import { loadNotifPrefs, type NotificationPrefs, saveNotifPref } from "~/lib/reminders/notification-prefs.ts";
import { el } from "../../../../core/element.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";

const prefs = loadNotifPrefs();

export const notifications = el(
  "section",
  {},
  el("h2", { className: "title" }, "Notifications"),
  el("p", { className: "quiet" }, "Notification preferences are saved locally and used within the app."),
  el(
    "div",
    { className: "rows" },
    reminder("exam_reminder", "Exam Reminders", "Get reminded about upcoming exam dates."),
    reminder("daily_reminder", "Daily Study Reminder", "A daily nudge to keep your study streak alive."),
    reminder("streak_motivation", "Streak Motivation", "Celebrate milestones and keep your streak going."),
  ),
);

/**
 * The name is both the key that is read and the key that is saved, so a preference without a
 * switch here is left alone.
 */
function reminder(name: keyof NotificationPrefs, title: string, text: string) {
  const toggle = el("input", {
    type: "checkbox",
    className: "switch",
    role: "switch",
    checked: prefs[name],
    onchange() {
      try {
        saveNotifPref(name, toggle.checked);
      } catch (failure) {
        // Puts the switch back to what is still stored. Setting it from code fires no change
        // event, so this doesn't save again.
        toggle.checked = !toggle.checked;
        void say(messageOf(failure));
      }
    },
  });
  return el(
    "label",
    {},
    el(
      "span",
      { className: "grow" },
      el("b", { className: "strong" }, title),
      el("span", { className: "note" }, text),
    ),
    toggle,
  );
}
