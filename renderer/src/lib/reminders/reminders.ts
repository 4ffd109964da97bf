import { localDayIso } from "#common/calendar-days.ts";
import { bridge } from "../bridge.ts";
import { computeStreak } from "../home/dashboard-stats.ts";
import { getDownloadedSubjectSlugs } from "../home/downloaded-subjects.ts";
import { getExamCountdown } from "../home/exam-countdown.ts";
import { testedDays } from "../practice/history/activity-days.ts";
import { getTestHistory } from "../practice/history/history.ts";
import { stored } from "../storage/stored.ts";
import { counted } from "../words/counted.ts";
import { loadNotifPrefs, type NotificationPrefs } from "./notification-prefs.ts";

type Reminder = keyof NotificationPrefs;

const FIRST_CHECK_MS = 20_000;
const CHECK_EVERY_MS = 300_000;
const COUNTDOWN_DAYS = [14, 30, 60, 90];
const LAST_DAYS = 7;

let timer: ReturnType<typeof setInterval> | undefined;
let firstCheck: ReturnType<typeof setTimeout> | undefined;

/** Checks for due reminders while the application is open. Returns a function that stops the checks. */
export function startNotificationScheduler() {
  if (timer === undefined) {
    const check = () => void runReminderCheck();
    firstCheck = setTimeout(check, FIRST_CHECK_MS);
    timer = setInterval(check, CHECK_EVERY_MS);
  }
  return stop;
}

function stop() {
  clearTimeout(firstCheck);
  clearInterval(timer);
  timer = undefined;
}

export const sendTestNotification = () =>
  notify("Vazuzevu notifications are on", "This is what a reminder looks like. You're all set.");

/** Sends the reminders that are due now, each at most once a day, and returns them. */
export async function runReminderCheck(now = new Date()) {
  const prefs = loadNotifPrefs();
  const sent: Reminder[] = [];
  for (const [reminder, send] of Object.entries(reminders) as [Reminder, Send][]) {
    if (prefs[reminder] && (await send(now, now.getHours()))) sent.push(reminder);
  }
  return sent;
}

type Send = (now: Date, hour: number) => Promise<boolean>;

/** The reminders, in the order in which they are sent. */
const reminders: Record<Reminder, Send> = {
  async daily_reminder(now, hour) {
    if (hour < 9 || hour >= 20 || !claim("daily_reminder", now)) return false;
    const streak = computeStreak(getTestHistory(), now);
    return notify(
      "Time to study",
      streak > 0
        ? `You're on a ${streak}-day streak. Keep it going with a quick practice session.`
        : "A short practice session today is all it takes to start a streak.",
    );
  },

  async flashcard_review(now, hour) {
    if (hour < 18 || isClaimed("flashcard_review", now)) return false;
    const due = await countDueCards();
    if (due === 0 || !claim("flashcard_review", now)) return false;
    return notify(
      "Flashcards are due",
      `${counted(due, "card")} ${due === 1 ? "is" : "are"} ready for review. A few minutes now saves an hour later.`,
    );
  },

  async streak_motivation(now, hour) {
    const history = getTestHistory();
    const hasStudied = testedDays(history).has(localDayIso(now));
    if (hour < 20 || hasStudied || !claim("streak_motivation", now)) return false;
    const streak = computeStreak(history, now);
    return streak > 0
      ? notify(`Don't break your ${streak}-day streak`, "Ten questions is enough to keep it alive.")
      : notify("Still time today", "Answer a few questions before bed and start a streak.");
  },

  async exam_reminder(now, hour) {
    const { name, daysLeft } = getExamCountdown(now);
    const isNear = daysLeft > 0 && daysLeft <= LAST_DAYS;
    const isTime = hour >= 9 && (isNear || COUNTDOWN_DAYS.includes(daysLeft));
    if (!isTime || !claim(`exam_${daysLeft}`, now)) return false;
    return notify(
      `${counted(daysLeft, "day")} to ${name}`,
      isNear
        ? "Final stretch — focus on your weakest topics now."
        : "Check your study plan and make sure you are on track.",
    );
  },
};

const isClaimed = (key: string, now: Date) => stored.firedReminders.read()[key] === localDayIso(now);

/**
 * Marks a reminder as sent today. Returns false if it was already marked, or if the mark can't be stored: the reminder
 * would otherwise repeat every few minutes.
 */
const claim = (key: string, now: Date) =>
  !isClaimed(key, now) &&
  stored.firedReminders.write({ ...stored.firedReminders.read(), [key]: localDayIso(now) });

async function countDueCards() {
  const counts = getDownloadedSubjectSlugs().map(
    async (slug) =>
      (await bridge()
        ?.query.countDueFlashcards(slug)
        .catch(() => 0)) ?? 0,
  );
  return (await Promise.all(counts)).reduce((sum, count) => sum + count, 0);
}

/** A reminder that the system can't show still counts as sent, as the next check would fail as well. */
async function notify(title: string, body: string) {
  await bridge()
    ?.notify({ title, body })
    .catch(() => {});
  return true;
}
